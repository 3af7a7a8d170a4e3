import type { ReactNode } from 'react';
import { FontWeight } from '../../fonts/fontFace';
import { Icon } from '../Icon/Icon';
import { IconColor } from '../Icon/types';
import { TextColor, type TextProps, TextVariant } from '../Text/types';
import { ListItem } from './ListItem';

const QUIET = { variant: TextVariant.BodySm, fontWeight: FontWeight.Regular, color: TextColor.TextAlternative };
const STRONG = { variant: TextVariant.BodyMd, fontWeight: FontWeight.Medium, color: TextColor.TextDefault };

export type ChoiceRowProps = {
  avatar: ReactNode;
  /** What is chosen here, such as "Pay with". */
  label: string;
  value: string;
  /** A fact about the choice at the end of the row, such as its balance or its address. */
  detail?: string;
  detailLabel?: string;
  detailProps?: Partial<TextProps>;
  /** Without it the choice is settled, and the row has no chevron. */
  onPress?: () => void;
  isDisabled?: boolean;
  accessibilityHint?: string;
  testID?: string;
};

/** A choice that can still be changed before signing: a quiet label over its value. */
export function ChoiceRow({ label, value, detail, detailLabel, detailProps, ...row }: ChoiceRowProps) {
  return (
    <ListItem
      {...row}
      accessibilityLabel={[label, value, detailLabel, detail].filter(Boolean).join(', ')}
      title={label}
      titleProps={QUIET}
      description={value}
      descriptionProps={STRONG}
      value={detailLabel}
      valueProps={QUIET}
      subvalue={detail}
      subvalueProps={{ ...STRONG, ...detailProps }}
      endAccessory={row.onPress && <Icon name="ArrowRight" color={IconColor.IconAlternative} style={CHEVRON} />}
    />
  );
}

// Its drawing has a margin of its own; the point belongs on the gutter.
const CHEVRON = { marginHorizontal: -6 };
