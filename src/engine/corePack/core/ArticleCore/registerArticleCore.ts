import { CoreType } from '../../../config/CoreType';
import { coreRegistry } from '../coreRegistry';
import { ArticleCore } from './ArticleCore';

/** Chapters are told as posts on a site, too. */
export function registerArticleCore(): void {
  coreRegistry.set(CoreType.ARTICLE_CORE, ArticleCore);
}
