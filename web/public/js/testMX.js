/*
 * Tries out a host by hand. A host runs this script in place of the player's and calls one of the functions;
 * what they tell stands in its log.
 */

/** Settings: the test server, and the pictures on it. */
const SERVER = globalThis.location?.origin ?? 'http://localhost:8080';
const MATERIAL = `${SERVER}/new_apimaterial/`;
const BUBBLE = `${SERVER}/engine/bubble/frame-2.png`;
const SKY = `${SERVER}/res_ver3/a1/a170bbbb211778e46c90eea8143de9f1`;
const WINDOW = `${SERVER}/res_ver3/0e/0e0a750bb4c0758cafd0416a84568faf`;
const FRAME = `${SERVER}/res_ver3/76/76b196d25792cc5760c27ce9efdb9086`;

const BOX = 200;
const RADIUS = BOX / 2;
const TICK = 16;
const TICKS = 21;

/** Masks, timers and a request. */
function testMX(width, height) {
  const canvas = SAL_getCanvas('a', true, width, height);
  const box = SALShowContainer(BOX, BOX);
  SAL_addElement(canvas, box);
  SAL_addElement(box, SALGraphic(2, [RADIUS, RADIUS, RADIUS, 0, 45], SALColor(100, 100, 100, 255)));
  SAL_setMask(box, BUBBLE, null, () => {});

  let ticks = 0;
  const timer = SAL_setInterval(() => {
    log(`~~~~~${timer}`);
    if (++ticks < TICKS) return;
    log('!!!!!');
    SAL_clearInterval(timer);
  }, TICK);

  log('开始请求');
  SAL_request(
    `${MATERIAL}api/material/findConfigUrlById`,
    'POST',
    'json',
    status => log(`请求回调${JSON.stringify(status)}`),
    [7],
    { 'Content-Type': 'application/json' },
  );
}

/** Masks on a picture and on a container. */
function testLocal(width, height) {
  const canvas = SAL_getCanvas('a', true, width, height);
  const picture = SALSprite(SKY);
  SAL_addElement(canvas, picture);
  SAL_setMask(picture, WINDOW);

  const box = SALShowContainer(BOX, BOX);
  SAL_addElement(canvas, box);
  SAL_setPosition(box, 100, 100);
  SAL_addElement(box, SALGraphic(2, [RADIUS, RADIUS, RADIUS, 0, 360], SALColor(221, 221, 221, 255)));
  SAL_setMask(box, FRAME);
}

/** Sends the analytics messages of a reading run. Hosts call it by the name of the player's entry. */
function startRun() {
  log('startRun');
  const work = { p_id: '1', p_name: '雪夜邮局' };
  const chapter = { c_id: '1', c_name: '第一章' };
  const records = [
    {
      event_name: 'option',
      ...chapter,
      o_name: '打开门',
      s_id: '12',
      o_id: '1',
      ...work,
      hesitate_time: 12,
      is_free: '0',
    },
    { event_name: 'end_event', c_id: chapter.c_id, ...work, c_name: chapter.c_name, c_type: '1' },
    {
      event_name: 'run_time_event',
      run_time: 60,
      run_time_s: 60,
      run_time_s_i: 60,
      read_words: 10,
      ...work,
    },
  ];
  for (const data of records) SAL_sendMessage(JSON.stringify({ type: 'nqum', data }));
}

function log(text) {
  SAL_log(text);
}

// Also for hosts that run scripts as modules, whose functions nobody would find.
Object.assign(globalThis, { testMX, testLocal, startRun, log });
