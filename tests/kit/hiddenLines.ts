import type { Work } from '../../works/writer/Work';
import { publishedFiles } from './WorkReader';

/** The files of a work with lines that its readers never see: to its own writer the `#h` of other tools is only a text. */
export const withHiddenLines = (work: Work) =>
  Object.fromEntries(
    Object.entries(publishedFiles(work)).map(([path, content]) => [
      path,
      typeof content === 'string' ? content.replaceAll('#\u034fh', '#h') : content,
    ]),
  );
