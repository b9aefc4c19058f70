/** The work that is played. */
class CurrentProject {
  /** Everything that the reader owns in the work is kept under this number, on the device and on the services. */
  projectId = '0';
  /** The work's number on the reading platform; "0" when it isn't listed there. */
  listedIndex = '0';
  wVer: number | string | undefined;
  /** Version of the work's data; the chat mode reads those above 8 in the newer form. */
  dataVer: number | undefined;
  /** The play type; 3 has the value bar. */
  workPlaySid = 2;
  /** Whether the engine runs as a package of this one work. */
  isAlone = true;
  private _projectName = '';
  private _localWorkPath = '';

  /** What services tell works apart by. One that isn't listed has the number of its saves. */
  get wIndex(): string {
    return /^0?$/.test(this.listedIndex) ? this.projectId : this.listedIndex;
  }

  set wIndex(index: string) {
    this.listedIndex = index;
  }

  get projectName(): string {
    return this._projectName;
  }

  /** Where the device keeps something that the reader owns in this work. */
  keyOf(owned: string): string {
    return `${owned}_${this.projectId}`;
  }

  /** An empty name leaves the old one. */
  set projectName(name: string | null | undefined) {
    if (name) this._projectName = name;
  }

  /** The work's folder among the desktop editor's materials. Written is the folder that holds all works. */
  get localWorkPath(): string {
    return `${this._localWorkPath}/${this._projectName}`;
  }

  set localWorkPath(folder: string) {
    this._localWorkPath = folder;
  }
}

export const ProjectMgr = new CurrentProject();
