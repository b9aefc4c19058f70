/** The words by which menu, ending pages and role cards open and close one another. */
export const CustomUIStatic = {
  /** Closes the menu with all its pages. */
  CLOSE_ALL: 'close_all',
  /** Raised by `openType` alone; its argument says what is to be shown. */
  SHOW_VIEW: 'showview',
  /** The choices to go back to: 1 opens their page, 0 closes the menu. */
  STORE_BACK_VIEW: 'store_back_view',
  /** A role card that its own link had hidden comes back. */
  RUN_NEXT_IN_CARD: 'runNextInCard',

  // What `SHOW_VIEW` can show
  SHOW_SAVE: 'showSave',
  SHOW_READ: 'showRead',
  SHOW_ROLE_STORE: 'showRoleStore',
} as const;

/** A role's page, opened at the end of his side story. */
export interface RoleStoryRequest {
  type: typeof CustomUIStatic.SHOW_ROLE_STORE;
  data: { roleId?: string | number };
}

export type MenuRequest =
  | typeof CustomUIStatic.CLOSE_ALL
  | typeof CustomUIStatic.SHOW_SAVE
  | typeof CustomUIStatic.SHOW_READ
  | RoleStoryRequest;
