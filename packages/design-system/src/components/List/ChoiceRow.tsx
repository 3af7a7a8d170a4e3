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
  /** The name of the choice, such as "Pay with". */
  label: string;
  value: string;
  /** A detail at the end of the row, such as the balance or address of the selected option. */
  detail?: string;
  detailLabel?: string;
  detailProps?: Partial<TextProps>;
  /** Without it the choice is fixed, and the row has no chevron. */
  onPress?: () => void;
  isDisabled?: boolean;
  accessibilityHint?: string;
  testID?: string;
};

/** A choice that can be changed before signing: a small label above the selected value. */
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

// The chevron's drawing has its own margin; this aligns its tip with the content's edge.
const CHEVRON = { marginHorizontal: -6 };
