import { LongListItem } from '../../../root/LongListItem';

/** A picture or text of an article. */
export class ArticleItem extends LongListItem {
  /** `source`: the node that it comes from; empty for what the chapter's settings bring. */
  constructor(readonly source = '') {
    super();
  }

  /** Nothing on the page moves by itself, and a page may have hundreds of items: frames pass them by. */
  override __update(): void {}
}
