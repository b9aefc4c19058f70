import type { HostElement } from '../../../host/HostApi';

interface ShapeParent {
  children?: unknown[];
}

/** Stands where an element is expected and draws nothing. Made by `inertShape`, it takes any other request, too. */
class InertShape implements HostElement {
  readonly kind = 'shape';
  private _parent: ShapeParent | null = null;

  setContainer(parent: ShapeParent): void {
    this._parent = parent;
  }

  destroy(): void {
    const children = this._parent?.children;
    const at = children?.indexOf(this) ?? -1;
    if (at >= 0) children!.splice(at, 1);
  }
}

/** With a `then` the shape would pass for a promise that never settles. */
const isOwn = (shape: InertShape, name: string | symbol) =>
  name in shape || name === 'then' || typeof name === 'symbol';

const ACCEPT_ALL: ProxyHandler<InertShape> = {
  get: (shape, name) => (isOwn(shape, name) ? Reflect.get(shape, name) : () => {}),
};

export const inertShape = (): HostElement => new Proxy(new InertShape(), ACCEPT_ALL);
