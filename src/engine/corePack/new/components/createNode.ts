import { NqEvent } from '../common/NqEvent';
import { Nq, type NqNode } from './Nq';
import type { NqComponent } from './NqComponent';

/** Makes a node. A component with a hook of its own for the stage is called each time that it comes there. */
export function createNode<Node extends NqNode>(Class: new () => Node): Node {
  const node = new Class();
  const { Component } = Nq;
  if (!Component || !(node instanceof Component)) return node;
  const component = node as unknown as NqComponent;
  component.onCreated();
  if (component.onAddToStage !== Component.prototype.onAddToStage) {
    component.addEventListener(NqEvent.UIEVENT.ADD_TO_STAGE, component.onAddToStage, component);
  }
  return node;
}
