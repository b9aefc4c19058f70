import { Chat } from '../../works/writer/game/chat';
import * as flow from '../../works/writer/game/flow';
import { Game, type GameFiles } from '../../works/writer/game/Game';
import { says } from '../../works/writer/game/lines';
import * as screens from '../../works/writer/game/screens';
import * as stage from '../../works/writer/game/stage';
import { EverySave } from '../kit/game/EverySave';
import { rectangle } from '../kit/svg';
import { Chance } from '../stories/Chance';
import { type Story, sourceOf } from '../stories/Story';

const FILES: GameFiles = {
  'Graphics/Background/bay.svg': rectangle('#274060', 1280, 720),
  'Graphics/Other/lamp.svg': rectangle('#e8b04a', 120),
  'Graphics/Other/flag.svg': rectangle('#b03a3a', 160, 100),
  'Graphics/Button/door.svg': rectangle('#8a5a3c', 140, 220),
  'Graphics/Face/keeper.svg': rectangle('#c8a080', 160, 200),
  'Graphics/Oafs/wave-1.svg': rectangle('#4a90a8', 100, 40),
  'Graphics/Oafs/wave-2.svg': rectangle('#6ab0c8', 100, 40),
  'Audio/BGM/sea.mp3': 'music',
  'Audio/SE/bell.mp3': 'sound',
  'Audio/Voice/keeper.mp3': 'voice',
  'Audio/BGS/rain.mp3': 'rain',
};

const words = { ...flow, ...screens, ...stage, says, Chat };

export function gameOf(story: Story): Game {
  const game = new Game('Story', { guid: 'story', files: FILES });
  new Function('game', ...Object.keys(words), sourceOf(story))(game, ...Object.values(words));
  return game;
}

/** Leaves a work at so many moments, and answers the first one whose load leads elsewhere. */
export async function checkGame(
  story: Story,
  options: readonly string[],
  moments: number,
): Promise<{ moment: string; differences: string[] } | undefined> {
  try {
    const game = gameOf(story);
    const { x, y } = game.look.saves.close;
    const way = { options, exit: { x: x + 9, y: y + 9 } };
    const saves = await EverySave.of(game, way, { pictureDelay: story.pictureDelay });
    const chance = new Chance(story.seed);
    const left = [...saves.moments];
    for (let count = Math.min(moments, left.length); count > 0; count--) {
      const [moment] = left.splice(chance.below(left.length), 1);
      const differences = await saves.compare(moment);
      if (differences.length > 0) return { moment: moment.name, differences };
    }
  } catch (error) {
    // A reader who gets stuck is a failure like any other.
    const { message, stack } = error as Error;
    return { moment: 'on the way', differences: [message, `${stack}`] };
  }
  return undefined;
}
