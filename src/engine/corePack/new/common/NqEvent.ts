/** What the nodes of the markup UI tell their listeners. */
export const NqEvent = {
  UIEVENT: {
    /** A node has a new size. */
    RESIZE: 'resize',
    /** A node has come on the stage; its own subtree follows. */
    ADD_TO_STAGE: 'add_to_stage',
    /** A child was added; it's the argument. */
    ADD_CHILD: 'add_child',
    /** A picture is there or can't be had, or a list shows its first items. */
    LOAD_COMPLETE: 'loadcomplete',
    PROGRESS_CHANGE: 'progress_change',
    /** A node is about to be disposed. */
    REMOVE: 'ui_destory',
    /** A node that is being disposed has left its parent; its children are still there. */
    REMOVE_FROME_STAGE: 'remove_from_stage',
    /** A list's item was tapped; its row is the argument. */
    SELECT_ITEM: 'select_item',
    /** Another page is wanted: its name, or a `ShowPageEvt`. */
    CHANGE_PAGE: 'change_page',
    UI_CHANGE: 'ui_change',
    BACK_PAGE: 'back_page',
  },
} as const;
