/** The six ways of showing a chapter, as chapter tables and saved records number them. */
export class CoreType {
  /** Messaging-app chat. */
  static readonly CHATCORE = 1;
  /** Half-body scene. */
  static readonly HALFCORE = 2;
  /** Bust dialogue. */
  static readonly BUSTCORE = 3;
  /** Picture book. */
  static readonly BOOKCORE = 4;
  /** Phone call. */
  static readonly PHONE_CORE = 5;
  /** Social-media article. */
  static readonly ARTICLE_CORE = 6;
}
