import type { Attributes } from '../interface/CultivateInterface';
import { type FollowedText, unfollow } from '../systemData/BindViewExample';
import { CommonScript } from './CommonScript';

/** By attribute. */
export type FollowedTexts = Record<string, FollowedText | null>;

type Change = [key: string, value: unknown];

/** Saves of loaded saves would add up what is lost in the last digits. */
const tidy = (value: number) => Math.round(value * 1e6) / 1e6;

/** Notes what is set of a widget after its layout, in the author's units: saves hold it. */
export class UIDataScript extends CommonScript {
  /** Attributes whose "#i{key}" was replaced: what was put in stays for good, so that saves hold it from the start. */
  ikey?: string[];
  lastData?: Attributes;

  override _onAdded(): void {
    this.owner.addEventListener('changeData', this.onChangeData, this);
    this.owner.addEventListener('depend_data_change', this.onDependDataChange, this);
  }

  pushIKey(key: string): void {
    this.ikey ??= [];
    this.ikey.push(key);
  }

  /** A change that an event announces, in the author's units already. */
  onDependDataChange([key, value]: Change): void {
    this.setSaveData(key, value);
  }

  onChangeData([key, value]: Change): void {
    if (this.owner.$isInit || this.ikey?.includes(key)) this.setSaveData(key, this.formtAttr(key, value));
  }

  setSaveData(key: string, value: unknown): void {
    this.lastData ??= {};
    this.lastData[key] = value;
  }

  /** The attribute shows variables again, which a load reads anew. */
  forget(key: string): void {
    if (this.lastData) delete this.lastData[key];
  }

  /** A property's value in the author's units. */
  formtAttr(key: string, value: unknown): unknown {
    if (key === 'zoom') return tidy(Number(value) * 100);
    if (key === 'alpha') return tidy(Number(value) * 255);
    return value;
  }

  /** Later changes go into the same record. */
  getChangeData(): Attributes {
    return this.lastData ?? {};
  }

  /** What attributes follow otherwise than their layout says: null for one that follows nothing any more. */
  getFollowed(): FollowedTexts | undefined {
    const { $followed: followed } = this.owner;
    const layout = this.owner.getDataSource();
    const texts = [...(followed ?? [])].flatMap(([attribute, example]) => {
      const text = example?.saved ?? null;
      const isLayouts = text && !text.frozen && text.text === layout?.[attribute];
      return isLayouts ? [] : [[attribute, text] as const];
    });
    return texts.length > 0 ? Object.fromEntries(texts) : undefined;
  }

  /**
   * Gives the widget what a save holds of it. What it has from its layout already isn't set again: pictures would load
   * anew, and the order in which attributes come counts.
   */
  restore(attributes: Attributes = {}, follows: FollowedTexts = {}): void {
    const { owner, lastData } = this;
    const present = this.getFollowed();
    for (const [attribute, followed] of Object.entries(follows)) {
      if (!followed) unfollow(owner, attribute);
      else if (!isSame(followed, present?.[attribute])) {
        owner.scene?.bindValue(followed.text, owner, attribute, followed.frozen);
      }
    }
    const isNew = ([key, value]: [string, unknown]) => lastData?.[key] !== value;
    owner.setAttributes(Object.fromEntries(Object.entries(attributes).filter(isNew)));
  }

  override clear(): void {
    this.owner.removeEventListener('changeData', this.onChangeData, this);
    this.owner.removeEventListener('depend_data_change', this.onDependDataChange, this);
    this.ikey = undefined;
    this.lastData = undefined;
    (this as Partial<CommonScript>).owner = undefined;
  }
}

function isSame(one: FollowedText, other?: FollowedText | null): boolean {
  return one.text === other?.text && one.frozen === other.frozen;
}
