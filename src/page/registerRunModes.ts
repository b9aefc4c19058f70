import { ClientPreview } from './ClientPreview';
import { EditorPreview } from './EditorPreview';
import { Preview } from './Preview';
import { RealPreview } from './RealPreview';
import { runModes } from './runModes';

/** Makes the ways to run the player known. One that is there already stays. */
export function registerRunModes(): void {
  runModes.preview ??= Preview;
  runModes.editorpreview ??= EditorPreview;
  runModes.clientpreview ??= ClientPreview;
  runModes.realview ??= RealPreview;
}
