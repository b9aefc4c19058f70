/*
 * Enters widget classes under their names in the static map from which `SystemComponent` builds a
 * layout's nodes. It must have run before a `skin` is set: a node whose name has no entry gets no
 * widget, and its children aren't parsed either.
 */
import { Button } from '../middleWidget/Button';
import { Container } from '../middleWidget/Container';
import { Include } from '../middleWidget/Include';
import { ListView } from '../middleWidget/list/ListView';
import { CImgView } from '../middleWidget/picture/CImgView';
import { ImgView } from '../middleWidget/picture/ImgView';
import { ProgressBar } from '../middleWidget/progress/ProgressBar';
import { CheckedGroup } from '../middleWidget/radio/CheckedGroup';
import { CheckedImgView } from '../middleWidget/radio/CheckedImgView';
import { RadioGroup } from '../middleWidget/radio/RadioGroup';
import { RadioImgView } from '../middleWidget/radio/RadioImgView';
import { CIconText } from '../middleWidget/text/CIconText';
import { CMoneyText } from '../middleWidget/text/CMoneyText';
import { RichTextView } from '../middleWidget/text/RichTextView';
import { TextView } from '../middleWidget/text/TextView';
import { ShopWin } from '../ShopWin/ShopWin';
import { SkinMap } from './SkinMap';

/**
 * `ShopWin` must keep its key, because a node named "Include" is built by asking for that name.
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
export function registerWidgets(): void {
  // A second run sets the same keys again, as the map keeps one class for a name.
  for (const [name, Widget] of Object.entries(widgets)) SkinMap.registSkin(name, Widget);
}
