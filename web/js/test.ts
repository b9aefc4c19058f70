import { environment } from '../../src/engine/config/environment';
import { appBox } from './appBox';
import { byId, onPress } from './byId';

/** An answer of the service that offers new versions of the app. */
const APP_UPDATE = {
  data: {
    down_load_url: `${environment.installPage.android}/nequa.apk`,
    force_update: 1,
    id: 40,
    uid: '1',
    update_time: '2026-12-01 10:00:00',
    update_tip: '1.修复已知问题\n2.优化阅读体验',
    ver_code: 21,
    ver_name: '2.1.0',
  },
  isOk: true,
  message: { code: 1, context: '', message: '请求成功', title: '', type: '' },
};

const text = byId<HTMLTextAreaElement>('text');

onPress('read_png', () => {
  const start = performance.now();
  const picture = appBox().readRes('/aa/bb/测试文件');
  alert(`${Math.round(performance.now() - start)} ms`);
  byId<HTMLImageElement>('img_png').src = picture;
});
onPress('read_audio', () => {
  byId<HTMLAudioElement>('ve').src = appBox().readRes('/0a/vedio_test');
});
onPress('read_jpg', () => {
  byId<HTMLImageElement>('img_jpg').src = appBox().readRes('/0a/test1.jpg');
});
onPress('file_write', () => appBox().writeRes('aa/bb/测试文件.json', JSON.stringify(APP_UPDATE)));
onPress('file_read', () => {
  text.value = appBox().readRes('/aa/bb/测试文件.json');
});
onPress('device_id', () => {
  text.value = appBox().getDeviceId();
});
