import { upper } from '../../../upper';
import { NqScene } from '../new_nq_ui/NqScene';
import { NqSprite } from '../new_nq_ui/NqSprite';
import { type NodeClass, Nq } from './Nq';
import { NqComponent } from './NqComponent';
import type { NqScript } from './NqScript';
import { Render } from './Render';
import { ScriptMap } from './ScriptMap';

const TAGS: Record<string, NodeClass> = {
  Sprite: NqSprite,
  Scene: NqScene,
};

const COMPONENTS: Record<string, NodeClass> = {};

const SCRIPTS: (new () => NqScript)[] = [];

/** Makes scenes of the markup UI drawable. */
export function registerNq(): void {
  for (const [tag, Node] of Object.entries(TAGS)) Nq.tags.set(tag, Node);
  for (const [skinName, Node] of Object.entries(COMPONENTS)) Nq.components.set(skinName, Node);
  for (const Script of SCRIPTS) ScriptMap.set(Script.name, Script);
  Nq.Component = NqComponent;
  upper.sceneRender = Render;
}
