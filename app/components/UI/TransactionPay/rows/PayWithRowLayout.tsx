import { FontWeight, Icon, IconColor, ListItem, TextColor, TextVariant } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { TransactionPayComponentIDs } from '../testIds';

const QUIET = { variant: TextVariant.BodySm, fontWeight: FontWeight.Regular, color: TextColor.TextAlternative };
const STRONG = { variant: TextVariant.BodyMd, fontWeight: FontWeight.Medium, color: TextColor.TextDefault };

type PayWithRowLayoutProps = {
  label: string;
  disabled?: boolean;
  showArrow?: boolean;
  onPress?: () => void;
  avatar?: ReactNode;
  /** Read by screen readers for the whole row. */
  accessibilityLabel?: string;
  detailLabel?: string;
  detail?: string;
  /** The selected payment method. */
  children: ReactNode;
};

/** The payment method, below a label. */
export function PayWithRowLayout({
  label,
  disabled,
  showArrow,
  onPress,
  avatar,
  accessibilityLabel,
  detailLabel,
  detail,
  children,
}: PayWithRowLayoutProps) {
  return (
    <ListItem
      avatar={avatar}
      accessibilityLabel={accessibilityLabel}
      title={label}
      titleProps={QUIET}
      description={children}
      descriptionProps={STRONG}
      value={detailLabel}
      valueProps={QUIET}
      subvalue={detail}
      subvalueProps={STRONG}
      endAccessory={showArrow ? <Icon name="ArrowRight" color={IconColor.IconAlternative} style={CHEVRON} /> : null}
      isDisabled={disabled}
      onPress={onPress}
      testID={TransactionPayComponentIDs.PAY_WITH_ROW}
    />
  );
}

// The icon has its own margin; this aligns its point with the side margin.
const CHEVRON = { marginHorizontal: -6 };
