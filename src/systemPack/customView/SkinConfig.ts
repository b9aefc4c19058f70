/*
 * Fills `SkinMap` with the classes that a layout's node names are looked up in. It has to run
 * before a layout is built, since `SkinMap.getClass` gives null for a name without an entry and
 * the node is then left out.
 */
import { Button } from '../middleWidget/Button';
import { CIconText } from '../middleWidget/CIconText';
import { CImgView } from '../middleWidget/CImgView';
import { CMoneyText } from '../middleWidget/CMoneyText';
import { Container } from '../middleWidget/Container';
import { ImgView } from '../middleWidget/ImgView';
import { Include } from '../middleWidget/Include';
import { ListView } from '../middleWidget/ListView';
import { ProgressBar } from '../middleWidget/progress/ProgressBar';
import { RichTextView } from '../middleWidget/RichTextView';
import { CheckedGroup } from '../middleWidget/radio/CheckedGroup';
import { CheckedImgView } from '../middleWidget/radio/CheckedImgView';
import { RadioGroup } from '../middleWidget/radio/RadioGroup';
import { RadioImgView } from '../middleWidget/radio/RadioImgView';
import { TextView } from '../middleWidget/TextView';
import { ShopWin } from '../ShopWin/ShopWin';
import { SkinMap } from './SkinMap';

/**
 * The shorthand makes each imported name the key, and that is the word layouts have to use:
 * renaming an import here changes it.
 */
const widgets = {
  ImgView,
  TextView,
  CIconText,
  CImgView,
  CheckedGroup,
  CheckedImgView,
  RadioGroup,
  RadioImgView,
  Container,
  ListView,
  ProgressBar,
  RichTextView,
  Include,
  ShopWin,
  Button,
  CMoneyText,
};

/** Makes all widgets known to layouts. */
export function SkinConfig(): void {
  for (const [name, Widget] of Object.entries(widgets)) SkinMap.registSkin(name, Widget);
}
