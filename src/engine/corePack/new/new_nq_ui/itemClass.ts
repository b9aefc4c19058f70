import { Nq } from '../components/Nq';
import type { NqComponent } from '../components/NqComponent';

/** The class of a list's items by the name that the scene gives them. */
export function itemClass(name: string): new () => NqComponent {
  const Item = Nq.components.get(name);
  if (!Item) console.warn(`未找到列表的实体类 ${name}`);
  return (Item ?? Nq.Component) as new () => NqComponent;
}
