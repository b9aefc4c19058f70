import { type HostElement, host, type MaybeElement } from '../runtime/host';
import { ODisplayObject } from './ODisplayObject';

export type Child = ODisplayObject | HostElement;

export function isDisplayObject(child: Child): child is ODisplayObject {
  return child instanceof ODisplayObject;
}

/** A group; it measures as far as its children reach. */
export class OContainer extends ODisplayObject {
  childList: Child[] = [];

  constructor(width?: number, height?: number) {
    super();
    this.width = width ?? 0;
    this.height = height ?? 0;
    this.element = this._createElement(width, height);
  }

  protected _createElement(width?: number, height?: number): HostElement {
    return host.SALContainer(width, height);
  }

  addChild(child: Child): void {
    if (isDisplayObject(child)) child.parent = this;
    host.SAL_addElement(this.element, elementIn(child));
    this.childList.push(child);
    this._measure();
  }

  /** Ends the child's element, too. */
  removeChild(child: Child): void {
    if (isDisplayObject(child)) child.parent = null;
    this._end(child);
    this.childList = this.childList.filter(each => each !== child);
    this._measure();
  }

  setChildIndex(child: Child, index: number): void {
    host.SAL_setElementIndex(this.element, elementIn(child), index);
  }

  clearChildren(): void {
    for (const child of this.childList) this._end(child);
    this.childList = [];
    this.width = 0;
    this.height = 0;
  }

  private _end(child: Child): void {
    const element = elementIn(child);
    if (isDisplayObject(child)) child.leave();
    host.SAL_removeElement(this.element, element);
    host.SAL_destroyElement(element);
  }

  override leave(): void {
    super.leave();
    for (const child of this.childList) if (isDisplayObject(child)) child.leave();
  }

  private _measure(): void {
    this.width = host.SAL_getElementWidth(this.element);
    this.height = host.SAL_getElementHeight(this.element);
  }
}

export function elementIn(child: Child): MaybeElement {
  return isDisplayObject(child) ? child.element : child;
}
