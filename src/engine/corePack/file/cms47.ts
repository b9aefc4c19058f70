import { MD5 } from '../../../../codec/md5';
import { ScriptCode } from '../../../../codec/ScriptCode';
import { HTTPURL } from '../../config/HTTPURL';

/**
 * The presets that authors choose from, in the form of the content server's file of that number. Commands carry the
 * chosen values themselves, so a story that is played reads the looks of a tap alone.
 */
export const cms47 = () => ({
  change_bg: {
    direction_icon: {
      single_direction: directions('上', '下', '左', '右'),
      double_direction: directions('上下', '下上', '左右', '右左'),
    },
    animation_fadein: effects(
      '默认淡入',
      '自然过渡',
      '速度线',
      '直接入场',
      '向左推挤',
      '向右推挤',
      '向上推挤',
      '向下推挤',
      '向左弹跳',
      '向右弹跳',
      '向上弹跳',
      '向下弹跳',
    ),
    animation_fadeout: effects('默认淡出', '缓慢淡出', '极缓淡出', '直接消除'),
  },

  show_text: {
    ui_data: ['默认', '思考', '黑化', '生气'].map((desc, index) => ({
      index,
      icon: picture(`dialogue box ${index}`),
      desc,
    })),
  },

  show_shake: {
    often: [
      shake('震惊', { index: 3, time: '0.3', time_index: 1, rate: 1, max_dis: 2, wait_timeout: 1 }),
      shake('手机震动', { index: 1, time: '1', time_index: 1, rate: 1, max_dis: 2, wait_timeout: 1 }),
      shake('打斗', { index: 4, time: '0.6', time_index: 1, rate: 4, max_dis: 3, wait_timeout: 1 }),
      shake('受伤', { index: 5, time: '0.6', time_index: 1, rate: 3, max_dis: 3, wait_timeout: 1 }),
      shake('地震', { index: 2, time: '-1', time_index: 2, rate: 5, max_dis: 5, wait_timeout: 0 }),
    ],
    customize: {
      rate: levels(),
      max_dis: levels(),
      time: {
        default_index: 1,
        min_time: '0.1',
        max_time: '5',
        values: [
          { index: 1, title: '固定时间', value: '0.5' },
          // Shakes until it's stopped.
          { index: 2, title: '持续震动', value: '-1' },
        ],
      },
    },
    target_list: ['背景', '前景', '本条', '角色', '左角色', '中角色', '右角色', '框'].map((title, index) => ({
      index,
      title,
    })),
    // Indexes of the list above, by mode.
    target_chat: { common: '', fullscreen: '', customize: '' },
    target_draw: { common: '0,1,2', fullscreen: '', customize: '0,1,2' },
    target_bust: { common: '3,0,1', fullscreen: '3,0,1,2', customize: '3,0,1,2' },
    target_half: { common: '4,5,6,7,0,1', fullscreen: '4,5,6,7,0,1,2', customize: '4,5,6,7,0,1,2' },
  },

  show_flash: {
    often: [
      flash('拍照', { index: 2, time: '1', wait_timeout: 1, color: '#FFFFFF' }),
      flash('快闪', { index: 1, time: '0.5', wait_timeout: 0, color: '#FFFFFF' }),
      flash('闪电', { index: 3, time: '2', wait_timeout: 1, color: '#FFFFFF' }),
      flash('打斗', { index: 4, time: '1', wait_timeout: 0, color: '#FFFFFF' }),
      flash('受伤', { index: 5, time: '1', wait_timeout: 0, color: '#FF0000' }),
      flash('头晕', { index: 6, time: '3', wait_timeout: 1, color: '#000000' }),
    ],
    customize: {
      colors: [
        { index: 1, color: '#FFFFFF', title: '白色' },
        { index: 2, color: '#FF0000', title: '红色' },
        { index: 3, color: '#000000', title: '黑色' },
        { index: 4, color: '#FFFFCC', title: '黄色' },
        { index: 5, color: '#0000FF', title: '蓝色' },
      ],
      min_time: '0.1',
      max_time: '5',
    },
  },

  expression: {
    role_expression: [
      ...['普通', '开心', '生气', '悲伤', '微笑', '惊讶', '恐惧', '不屑', '脸红', '尴尬', '哭泣', '闭眼'].map(
        (title, index) => mood(index, title, index),
      ),
      ...[1, 2, 3, 4, 5].map(number => mood(11 + number, `自定义${number}`, 0)),
    ],
    bubble_expression: [
      { index: 0, image: picture('emotion bubble 0'), title: '' },
      { index: 1, image: picture('emotion bubble 1'), title: '' },
      { index: 2, image: picture('emotion bubble 2'), title: '' },
      { index: 3, image: '', title: '无' },
    ],
  },

  play_bgm_vl: sound({ fadeIn: '1', fadesByDefault: true }),
  play_se_vl: sound({ fadeIn: '0.5', fadesByDefault: false }),

  simple_show: {
    is_publish: 1,
    // The modes that offer each performance.
    expression_show: [[2, 3], [1, 2, 3, 4, 5], [2], [1, 2, 3, 4, 5], [1, 2, 3, 4], [1, 2, 3, 4, 5]],
    detail: [
      performance(0, '照相'),
      performance(
        1,
        '飞行机窗',
        clock('起飞时', 'start_time_hour', 23, '12'),
        clock('起飞分', 'start_time_min', 59, '00'),
        text('起飞地点', 'start_pos', '15个字以内', '起飞地点须为15个字以内', '北京'),
        clock('降落时', 'end_time_hour', 23, '14'),
        clock('降落分', 'end_time_min', 59, '00'),
        { ...text('降落地点', 'end_pos', '15个字以内', '降落地点须为15个字以内', '成都'), min_num: 0 },
      ),
      performance(
        2,
        '来回踱步',
        choice('走动角色', 'move_pos', '走动角色，左、中、右', { 中角色: 1, 左角色: 0, 右角色: 2 }),
        choice('走动位置', 'move_local', '走动位置，近处，远处', { 近处: 0, 远处: 1 }),
        component({
          type: ComponentType.COUNT,
          name: '走动来回',
          var_name: 'move_count',
          tips: '1-9整数',
          error_tips: '走动来回须为1-9整数',
          default_value: 1,
          min_num: 1,
          max_num: 9,
        }),
        { ...choice('走路方式', 'move_style', '走路方式，走路、飘着', { 走路: 0, 飘着: 1 }), max_num: 1 },
      ),
      performance(3, '乌鸦'),
      performance(
        4,
        '日夜转换',
        choice('动画表现', 'anim_type', '动画表现，白天、夜晚', { 白天到夜晚: 0, 夜晚到白天: 1 }),
        text('变化后的显示文字', 'changed_text', '请输入变化后的显示文字', '必须为15个字以内', '夜晚'),
      ),
      performance(
        5,
        '简单提示',
        choice('选择', 'type', '动画表现，小提示、全屏提示', { 小提示: 1, 全屏提示: 2 }),
        text('上行文字', 'top_text', '请填写上行内容', '必须为15个字以内', '时间'),
        textSize('上行文字大小', 'top_text_size'),
        text('下行文字', 'bottom_text', '请填写下行内容', '必须为15个字以内', '地点'),
        textSize('下行文字大小', 'bottom_text_size'),
      ),
    ],
  },

  click_effect: {
    frame_rate: 60,
    style: [
      { type: 0, name: '无', sprite_sheet: null, icon: '', thumbnail: '', visible: 1 },
      tapEffect(2, '普通', 30),
      tapEffect(1, '浪漫', 30),
      tapEffect(3, '悬疑', 30),
      tapEffect(4, '火焰', 25),
      tapEffect(5, '闪电', 13),
      tapEffect(6, '太极', 32),
      tapEffect(7, '竹叶', 17),
      tapEffect(8, '科技', 26),
      tapEffect(9, '光晕', 26),
      tapEffect(10, '羽毛', 32),
      tapEffect(11, '花瓣', 34),
      tapEffect(12, '水墨', 20),
      tapEffect(13, '亮闪闪-蓝', 34),
      tapEffect(14, '亮闪闪-粉', 34),
      tapEffect(15, '亮闪闪-绿', 34),
      tapEffect(16, '星星', 32),
    ],
  },
});

/** The resource server files pictures by digest, in a folder for each pair of first digits. */
function picture(name: string): string {
  const digest = MD5(name, 32);
  return `${HTTPURL.CDN_URL}res_ver3/${digest.slice(0, 2)}/${digest}`;
}

/** The same without its scheme. */
const sheet = (name: string) => picture(name).replace(/^https?:/, '');

const directions = (...names: string[]) =>
  names.map((desc, at) => ({ index: 0, src: '', value: at + 1, desc }));

const effects = (...titles: string[]) => titles.map((title, index) => ({ index, title, value: index + 1 }));

const levels = () => ({
  default_index: 3,
  values: [1, 2, 3, 4, 5].map(level => ({ index: level, title: `${level}档`, value: level })),
});

interface Shake {
  index: number;
  /** Seconds. */
  time: string;
  time_index: number;
  rate: number;
  max_dis: number;
  wait_timeout: number;
}

/** In all directions, on the mode's usual targets. */
const shake = (title: string, argv: Shake) => ({
  title,
  cmd: {
    code: ScriptCode.SHAKE_VIEW,
    cmd_key: 'show_shake',
    argv: { ...argv, direction: 0, target_index: 0 },
  },
});

interface Flash {
  index: number;
  /** Seconds. */
  time: string;
  wait_timeout: number;
  color: string;
}

const flash = (title: string, argv: Flash) => ({
  title,
  cmd: { code: ScriptCode.LIGHTNING_VIEW, cmd_key: 'show_flash', argv: { ...argv, ease: 0 } },
});

const mood = (index: number, title: string, pictureIndex: number) => ({
  index,
  image_selected: picture(`mood ${pictureIndex} selected`),
  image_normal: picture(`mood ${pictureIndex}`),
  title,
});

interface SoundDefaults {
  /** Seconds. */
  fadeIn: string;
  fadesByDefault: boolean;
}

function sound({ fadeIn, fadesByDefault }: SoundDefaults) {
  const fades = fadesByDefault ? 1 : 0;
  return {
    often: {
      fade_in: [
        { title: '默认淡入', index: 0, time: fadeIn, volume: '80', is_default: fades },
        { title: '直接播放', index: 1, time: '0', volume: '80', is_default: 1 - fades },
      ],
      fade_out: [
        { title: '默认淡出', index: 0, time: '2', volume: '0', is_default: fades },
        { title: '立即停止', index: 1, time: '0', volume: '0', is_default: 1 - fades },
      ],
    },
    customize: {
      fade_in: { title: 'fade_in', min_volume: '0', max_volume: '100', min_time: '0', max_time: '10' },
      fade_out: { title: 'fade_out', min_time: '0', max_time: '10' },
    },
  };
}

const ComponentType = { CLOCK: 1, COUNT: 2, TEXT: 5, CHOICE: 6 } as const;

/** An input of a performance. */
interface Component {
  type: number;
  name: string;
  /** Where the command keeps the value. */
  var_name: string;
  tips: string;
  error_tips: string;
  /** For a choice, the JSON text of what there is to choose from. */
  default_value: string | number;
  default_value_new?: string;
  /** The bounds of a number, or of a text's length. */
  min_num: number;
  max_num: number;
  regexp: string;
  /** Digits to which a number is filled up with zeros; 0: as it is. */
  fixed_zero: number;
  /** Decimal places. */
  to_fixed: number;
}

const performance = (index: number, name: string, ...components: Component[]) => ({
  index,
  name,
  icon: '',
  components,
});

type Input = Omit<Component, 'regexp' | 'fixed_zero' | 'to_fixed'>;

const component = (input: Input): Component => ({ ...input, regexp: '', fixed_zero: 0, to_fixed: 0 });

/** An hour or a minute. */
function clock(name: string, var_name: string, max_num: number, default_value: string): Component {
  const tips = `0-${max_num}整数`;
  const error_tips = `${name}须为${tips}`;
  const type = ComponentType.CLOCK;
  return {
    ...component({ type, name, var_name, tips, error_tips, default_value, min_num: 0, max_num }),
    fixed_zero: 2,
  };
}

function text(
  name: string,
  var_name: string,
  tips: string,
  error_tips: string,
  default_value: string,
): Component {
  const type = ComponentType.TEXT;
  return component({ type, name, var_name, tips, error_tips, default_value, min_num: 1, max_num: 15 });
}

type Choices = Record<string, number>;

const choicesText = (choices: Choices, defaultKey?: string) =>
  JSON.stringify(
    Object.entries(choices).map(([key, value]) =>
      key === defaultKey ? { key, value, is_default: 1 } : { key, value },
    ),
  );

const choice = (name: string, var_name: string, tips: string, choices: Choices): Component =>
  component({
    type: ComponentType.CHOICE,
    name,
    var_name,
    tips,
    error_tips: '',
    default_value: choicesText(choices),
    min_num: 0,
    max_num: 0,
  });

const textSize = (name: string, var_name: string): Component => ({
  ...choice(name, var_name, '文字大小', { 标准: 48, 特小: 32, 小: 42, 大: 60, 特大: 68 }),
  default_value_new: choicesText(
    { 最小: 38, 特小: 42, 小: 46, 默认: 50, 大: 55, 特大: 58, 最大: 62 },
    '默认',
  ),
});

/** A tap's look: an animation of so many frames, five in a row of its sheet. */
const tapEffect = (type: number, name: string, item_num: number) => ({
  type,
  name,
  sprite_sheet: {
    src: sheet(`tap effect ${type}`),
    item_num,
    item_column: 5,
    item_space: 1,
    item_w: 400,
    item_h: 400,
  },
  icon: sheet(`tap effect ${type} icon`),
  thumbnail: sheet(`tap effect ${type} thumbnail`),
  visible: 1,
});
