import type { NqSprite } from '../new_nq_ui/NqSprite';
import { NqSpriteSheetMgr } from '../sprite_sheet/NqSpriteSheetMgr';
import { createNode } from './createNode';
import { Nq, type NqNode } from './Nq';
import type { NqComponent } from './NqComponent';
import type { NqSceneParser, SceneNodeData } from './nq_scene/NqSceneParser';
import { ScriptMap } from './ScriptMap';

interface BuiltNode {
  node: NqNode;
  children: readonly SceneNodeData[];
  /** Named parts of its content are its own. */
  isComponent: boolean;
}

/** Turns scenes into nodes. A node is complete, with its scripts, before it joins its parent. */
export class Render {
  /** Loads a scene's sprite sheets. */
  static loadSource({ spriteSheet }: NqSceneParser, done: () => void): void {
    let missing = spriteSheet.length;
    if (missing === 0) done();
    for (const { name, imgUrl, jsonUrl } of spriteSheet) {
      NqSpriteSheetMgr.registSheet(name ?? '', imgUrl ?? '', jsonUrl ?? '', () => {
        if (--missing === 0) done();
      });
    }
  }

  /** A scene's root; none when it's neither a node nor a template. */
  static renderScene(scene: NqSceneParser): NqSprite | null {
    return scene.skin.nodeName ? Render.renderComponent(scene.skin as SceneNodeData, scene) : null;
  }

  /** A template as a page of its own. */
  static renderComponent(template: SceneNodeData, scene: NqSceneParser): NqSprite | null {
    const node = Render.renderNodeData(template, null, null, scene) as NqSprite | null;
    if (node) node.$sceneName = scene.name;
    return node;
  }

  /** Adds a template's content and attributes to a component; scripts that the template names don't come along. */
  static renderToNode(component: NqComponent, template: SceneNodeData, scene: NqSceneParser): NqComponent {
    component.$sceneName = scene.name;
    for (const child of template.children ?? []) Render.renderNodeData(child, component, component, scene);
    applyPlain(component, template.attributes);
    component.componentScript = template.componentScript;
    return component;
  }

  /** None for an element that is neither a node nor a template: it's passed over with all that it holds. */
  static renderNodeData(
    data: SceneNodeData,
    parent: NqSprite | null,
    enclosing: NqSprite | null,
    scene: NqSceneParser,
  ): NqNode | null {
    const built = buildNode(data, scene);
    if (!built) return null;
    const { node, children, isComponent } = built;
    // Only a root has none around it, and that is no text.
    const component = enclosing ?? (node as NqSprite);
    applyBound(node, data.attributes, component);
    if (data.attributes.id) component.$addItemById(data.attributes.id, node);
    for (const child of children) {
      Render.renderNodeData(child, node as NqSprite, isComponent ? (node as NqSprite) : component, scene);
    }
    Render.initComponentToTarget(node);
    parent?.addChild(node);
    return node;
  }

  /** Gives a node the scripts that it names. */
  static initComponentToTarget(node: NqNode): void {
    for (const name of node.componentScript?.split(',') ?? []) {
      const Script = ScriptMap.get(name);
      if (!Script) continue;
      const script = new Script();
      script.onCreated();
      node.addComponent?.(script);
    }
  }
}

function buildNode(data: SceneNodeData, { components }: NqSceneParser): BuiltNode | null {
  const Tag = Nq.tags.get(data.nodeName);
  if (Tag) {
    const node = createNode(Tag);
    if (data.componentScript) node.componentScript = data.componentScript;
    return { node, children: data.children ?? [], isComponent: false };
  }
  const template = components[data.nodeName];
  const Component = template && (Nq.components.get(template.skinName ?? '') ?? Nq.Component);
  if (!Component) return null;
  const node = createNode(Component);
  if (data.type === 'templete') {
    node.componentScript = data.componentScript;
  } else {
    applyPlain(node, template.attributes);
    const scripts = [data.componentScript, template.componentScript].filter(Boolean);
    if (scripts.length > 0) node.componentScript = scripts.join();
    const names = template.componentDataSource?.split(',');
    if (names) node.componentData = Object.fromEntries(names.map(name => [name, data.attributes[name]]));
  }
  return { node, children: template.children ?? [], isComponent: true };
}

function applyPlain(node: NqNode, attributes: Record<string, string>): void {
  for (const [name, value] of Object.entries(attributes)) Reflect.set(node, name, value);
}

/** Values in double braces are those that were passed in to the component around the node. */
function applyBound(node: NqNode, attributes: Record<string, string>, { componentData }: NqSprite): void {
  for (const [name, value] of Object.entries(attributes)) {
    const isBound = value.includes('{{') && value.includes('}}');
    if (!isBound) Reflect.set(node, name, value);
    else if (componentData) Reflect.set(node, name, componentData[value.replace(/{{|}}/g, '')]);
  }
}
