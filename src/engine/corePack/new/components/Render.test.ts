import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { type MarkupStage, openMarkupStage, registerMarkup } from '../../../../../tests/kit/views/markup';
import { ShowPageEvt } from '../common/ShowPageEvt';
import type { NqScene } from '../new_nq_ui/NqScene';
import type { NqSprite } from '../new_nq_ui/NqSprite';
import { NqComponent } from './NqComponent';
import { NqScript } from './NqScript';
import { Render } from './Render';

let opened: MarkupStage;
let heard: string[];

class First extends NqScript {
  override onAddToStage(): void {
    heard.push(`first ${this.owner.id ?? ''}`);
  }
  override onDestory(): void {
    heard.push(`first gone ${this.owner.id ?? ''}, ${this.owner.childList.length} inside`);
  }
  tap(): void {
    heard.push('tapped');
  }
}

class Second extends First {
  override onAddToStage(): void {
    heard.push(`second ${this.owner.id ?? ''}`);
  }
  override onDestory(): void {}
}

class Item extends NqComponent {
  override onCreated(): void {
    heard.push('item made');
  }
  override onAddToStage(): void {
    heard.push(`item ${this.id}`);
  }
}

beforeEach(async () => {
  opened = await openMarkupStage();
  heard = [];
});
afterEach(() => opened.stage.close());

const scene = (components: string, skin?: string) =>
  registerMarkup('test', { components, skin, scripts: [First, Second], nodes: { item: Item } });

const member = (node: NqSprite | null, name: string) => node?.getProperty(name) as NqSprite;

describe('a template', () => {
  it('takes the attributes of its use over its own, and the values that the use passes in', () => {
    const root = Render.renderScene(
      scene(
        `<templete componentName="row" x="3" y="4" componentDataSource="text,missing" componentScript="Second">
           <Sprite id="inside" alias="{{text}}" alpha="{{missing}}"/>
         </templete>`,
        `<Sprite note="{{none}}">
           <row id="one" x="5" text="hello" componentScript="First,,Unknown"><Sprite id="ignored"/></row>
           <unknown><Sprite id="lost"/></unknown>
         </Sprite>`,
      ),
    );
    const row = member(root, 'one');
    expect([row.x, row.y, member(row, 'inside').alias, root!.getItemDic()?.size]).toEqual([5, 4, 'hello', 1]);
    expect([root!.getProperty('note'), root!.childList.length, row.childList.length]).toEqual([
      undefined,
      1,
      1,
    ]);
    expect(row.getComponent('First')).toBeInstanceOf(First);
    expect(row.getComponent('Second')).toBeInstanceOf(Second);
  });

  it('hears of the stage before its parts, again each time, and of its end while they are there', () => {
    const root = Render.renderScene(
      scene(
        `<templete componentName="row" skinName="item"/>`,
        `<Sprite id="root" componentScript="Second,First"><row id="a"><Sprite/></row><Sprite id="b" componentScript="First"/></Sprite>`,
      ),
    )!;
    expect(heard).toEqual(['item made']);
    opened.show(root);
    const arrival = ['second root', 'first root', 'item a', 'first b'];
    expect(heard.slice(1)).toEqual(arrival);
    opened.show(root);
    expect(heard.slice(5)).toEqual(arrival);
    heard = [];
    root.dispose();
    expect(heard).toEqual(['first gone root, 2 inside', 'first gone b, 0 inside']);
    expect(member(root, 'a')).toBeUndefined();
  });

  it('ties taps to the methods that its parts name, once', async () => {
    const page = Render.renderScene(
      scene(
        '',
        `<Sprite componentScript="First">
           <Sprite id="button" width="100" height="100" onclick="First.tap"/>
           <Sprite id="lost" width="100" height="100" y="200" onclick="First.nothing"/>
         </Sprite>`,
      ),
    )!;
    opened.show(page);
    opened.show(page);
    heard = [];
    await opened.stage.tap(50, 50);
    await opened.stage.tap(50, 250);
    expect(heard).toEqual(['tapped']);
  });
});

describe('the page switcher', () => {
  const pages = '<templete componentName="one" componentScript="First"/><templete componentName="two"/>';
  let switcher: NqScene;
  const show = (page: string | ShowPageEvt) => {
    switcher.dispatch('change_page', page);
    return switcher.curPageInfo;
  };

  beforeEach(() => {
    switcher = opened.show(Render.renderScene(scene(pages)) as NqScene);
  });

  it('disposes of the page that is left, unless it is to be kept', () => {
    const first = show('one').page!;
    expect(show(new ShowPageEvt({ name: 'one', argv: 1 })).page).toBe(first);
    expect(first.showPageEvt).toEqual(new ShowPageEvt({ name: 'one' }));
    const second = show(new ShowPageEvt({ name: 'two', from: 'one', cache: true })).page!;
    expect([first.isDispose, heard]).toEqual([true, ['first ', 'first gone , 0 inside']]);
    show('one');
    expect([second.isDispose, second.showPageEvt]).toEqual([false, new ShowPageEvt({ name: 'two' })]);
    expect(show('two').page).toBe(second);
    const third = show('one').page!;
    // The second time nobody had asked to keep it.
    expect(second.isDispose).toBe(true);
    expect(show('two').page).not.toBe(second);
    switcher.closeAll();
    expect([third.isDispose, switcher.curPageInfo, switcher.childList]).toEqual([
      true,
      { name: '', page: null },
      [],
    ]);
  });

  it('keeps its page when another one is asked for that the scene lacks', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { page } = show('one');
    expect([show('none').page, page!.isDispose, warn.mock.calls.length]).toEqual([page, false, 1]);
    warn.mockRestore();
  });
});
