import { SALInterface } from '../../sal/SALInterface';
import { packJson, unpackJson } from '../SaveLoad/SlotCodec';
import { ProjectMgr } from './ProjectMgr';

/** Nodes that were read since their chapter's record was written. */
interface NewMarks {
  chapterId: string;
  sids: string[];
}

/**
 * The read marks of a package, which has no service for them: the device keeps the same record of each chapter, packed.
 * What is new stands beside the records, so that a line costs the same in a long chapter as in a short one.
 */
export const deviceMarks = {
  /** Calls back with the record's text; with null for a chapter of which nothing is known. */
  read(chapterId: string, callback: (marks: string | null) => void): void {
    settle(() => {
      readRecord(chapterId, marks => callback(marks && JSON.stringify(marks)));
    });
  },

  /** The record holds all that was new by then. */
  write(chapterId: string, marks: string): void {
    writeRecord(chapterId, JSON.parse(marks));
  },

  add(marks: NewMarks): void {
    SALInterface.SAL_setStorage(newKey(), JSON.stringify(marks));
  },
};

/** The reader may have left at any line: what was new then goes into the record of its chapter first. */
function settle(done: () => void): void {
  SALInterface.SAL_getStorage(newKey(), text => {
    const added = unpackJson<NewMarks>(text);
    if (!added) {
      done();
      return;
    }
    readRecord(added.chapterId, marks => {
      const read = added.sids.map(sid => [sid, { isRead: true }]);
      writeRecord(added.chapterId, { ...marks, ...Object.fromEntries(read) });
      done();
    });
  });
}

function readRecord(chapterId: string, callback: (marks: object | null) => void): void {
  SALInterface.SAL_getStorage(keyOf(chapterId), text => callback(unpackJson(text)));
}

function writeRecord(chapterId: string, marks: object): void {
  SALInterface.SAL_setStorage(keyOf(chapterId), packJson(marks));
  SALInterface.SAL_removeStorage(newKey());
}

const newKey = () => ProjectMgr.keyOf('read_rate');

const keyOf = (chapterId: string) => `${newKey()}/${chapterId}`;
