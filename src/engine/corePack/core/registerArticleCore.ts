import { CoreType } from '../../config/CoreType';
import { ArticleCore } from './ArticleCore/ArticleCore';
import { coreRegistry } from './coreRegistry';

/** Chapters are told as posts on a site, too. */
export function registerArticleCore(): void {
  coreRegistry.set(CoreType.ARTICLE_CORE, ArticleCore);
}
