/*
 * Fills two shared registries when called: one yields a command class by its script code, the
 * other an animation class by its number, so the call must come before lookups of these entries.
 */
import { ScriptCode } from '../../../../../codec/ScriptCode';
import { SimpleCrow } from '../anim/simple/SimpleCrow';
import { SimpleNightToDay } from '../anim/simple/SimpleNightToDay';
import { SimplePrelude } from '../anim/simple/SimplePrelude';
import { commandRegistry } from './commandRegistry';
import { ExSpriteEvent } from './ExSpriteEvent';
import { presetRegistry } from './presetRegistry';

/** Performances, and the presets that are written as such. */
export function registerPerformances(): void {
  commandRegistry.set(ScriptCode.EX_SPRITE, ExSpriteEvent);
  presetRegistry.set(3, SimpleCrow).set(4, SimpleNightToDay).set(5, SimplePrelude);
}
