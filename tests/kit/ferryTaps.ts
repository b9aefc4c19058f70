/** What plays the scenes of the last ferry: what arrives on the telephone, and the draft that is taken upstairs. */
export const FERRY_TAPS = [
  '第四版',
  '301 孙姐：小苇，你发错群了吧',
  '看完要说好看。',
  '找阿柴，骂楼上。',
  '奶奶，家里座机。',
  '对不起（第七版）',
];
