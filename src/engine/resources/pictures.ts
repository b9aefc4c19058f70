/** The engine's own pictures: the key by which views and interface files ask, and the file in the picture folder. */
export const pictures = {
  'engine/img/arr.png': 'img/arrow.png',
  'engine/img/black.png': 'img/black.png',
  'engine/img/auto.png': 'img/auto.png',
  'engine/img/close.png': 'img/close.png',
  'engine/img/headMask.png': 'img/mask.png',
  'engine/img/restart.png': 'img/restart.png',
  'engine/img/tipBg.png': 'img/tip-back.png',
  'engine/img/toast_close.png': 'img/toast-close.png',
  'engine/img/tryagain.png': 'img/try-again.png',
  'engine/img/toast.png': 'img/toast.png',
  'engine/img/菜单灰色按钮.png': 'img/menu-button-grey.png',
  'engine/img/tryslow.png': 'img/try-slow.png',

  // One plain black picture of 10 by 10 pixels: the text bands are stretched from that size.
  'engine/img/hehe/cgTextBgV2.png': 'img/black.png',
  'engine/img/hehe/textBg.png': 'img/text-back.png',
  'engine/img/hehe/saveFile-item.png': 'img/save-item.png',
  'engine/img/hehe/姓名框.png': 'img/name-box.png',

  'engine/loading/img_0.png': 'loading/0.png',
  'engine/loading/img_1.png': 'loading/1.png',
  'engine/loading/loading.png': 'loading/loading.png',
  'engine/loading/loading_2.png': 'loading/loading-2.png',
  'engine/loading/loading_2111.jpg': 'loading/loading-wide.jpg',

  'engine/termUI/maskBackground.png': 'term/mask-back.png',
  'engine/termUI/termAtlas.png': 'term/atlas.png',
  'engine/termUI/termUI.png': 'term/mark.png',
  'engine/termUI/modelBackground.png': 'term/panel.png',
  'engine/termUI/closeIcon.png': 'term/close.png',
  'engine/termUI/termBackground.png': 'term/card.png',

  'engine/弹窗/1080图/公共资源/white.png': 'dialog/white.png',
  'engine/弹窗/1080图/公共资源/btnBack.png': 'dialog/button.png',
  'engine/弹窗/1080图/公共资源/loading-black-8.png': 'dialog/loading-circle.png',
  'engine/弹窗/1080图/公共资源/alertBack.png': 'dialog/back.png',
  'engine/弹窗/1080图/公共资源/Rectangle.png': 'dialog/rectangle.png',
  'engine/弹窗/1080图/公共资源/mask.png': 'img/mask.png',
  'engine/弹窗/1080图/公共资源/进入结局提示底图.png': 'dialog/ending-tip.png',
  'engine/弹窗/1080图/公共资源/弹窗背景.png': 'dialog/back.png',
  'engine/弹窗/1080图/公共资源/关闭按钮大.png': 'dialog/close-large.png',
  'engine/弹窗/1080图/公共资源/关闭按钮小.png': 'dialog/close-small.png',
  'engine/弹窗/1080图/公共资源/手机背景.png': 'dialog/phone-back.png',
  'engine/弹窗/1080图/公共资源/转场.png': 'dialog/speed-lines.png',
  'engine/弹窗/1080图/提示登录/登录按钮.png': 'dialog/login-button.png',

  'engine/气泡表情框/恶搞表情_框1_v1.png': 'bubble/frame-1.png',
  'engine/气泡表情框/恶搞表情_框2_v1.png': 'bubble/frame-2.png',
  'engine/气泡表情框/恶搞表情_框3_v1.png': 'bubble/frame-3.png',
  'engine/气泡表情框/恶搞表情_框4_v1.png': 'bubble/frame-4.png',

  'engine/手势图集/缩小图集.png': 'gesture/pinch-in.png',
  'engine/手势图集/放大图集.png': 'gesture/pinch-out.png',
  'engine/手势图集/下滑图集.png': 'gesture/swipe-down.png',
  'engine/手势图集/点击图集.png': 'gesture/tap.png',
  'engine/手势图集/上滑图集.png': 'gesture/swipe-up.png',
  'engine/手势图集/涂抹图集.png': 'gesture/smear.png',
  'engine/手势图集/长按图集.png': 'gesture/long-press.png',
  'engine/手势图集/左滑图集.png': 'gesture/swipe-left.png',
  'engine/手势图集/右滑图集.png': 'gesture/swipe-right.png',

  'engine/文章模式图集/文章模式.png': 'article/atlas.png',
  'engine/文章模式图集/articleBackground.png': 'article/back.png',
  'engine/roleCard/角色出场图集ui.png': 'role-card/atlas.png',

  './engine/quickSkip/mask.png': 'quick-skip/mask.png',
  './engine/quickSkip/faster.png': 'quick-skip/ring.png',

  'BuyTip/autojx.png': 'buy-tip/confirm.png',
  'BuyTip/shopFlower.png': 'buy-tip/flower.png',
  'BuyTip/autoks.png': 'buy-tip/cancel.png',
  'BuyTip/autobg.png': 'buy-tip/back.png',

  'engine/img/sub_menu_bg.png': 'img/sub-menu-back.png',

  'money/flower.png': 'money/flower.png',
  'money/diamond.png': 'money/diamond.png',

  'loadingBg.png': 'loading/back.png',
  'loadbg.png': 'loading/cover.png',
};
