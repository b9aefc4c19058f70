/** Addresses of the atlas pictures that options are cut from. They are here so that a button needs no list to be built. */
export const atlases = {
  /** For the options that are built next. */
  options: '',
  /** That of the picture book; its view sets it. */
  pictureBook: '',
};
