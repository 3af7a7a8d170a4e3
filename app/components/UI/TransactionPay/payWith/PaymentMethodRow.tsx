import { Icon, IconColor, ListItem } from '@nembra/design-system';
import type { ReactNode } from 'react';

export type PaymentMethodRowProps = {
  id: string;
  avatar: ReactNode;
  title: string;
  /** Shown beside the title, for example "last used". */
  tag?: ReactNode;
  description?: string;
  value?: string;
  subvalue?: string;
  /** Undefined for a row that only opens another list. */
  isSelected?: boolean;
  isDisabled?: boolean;
  onPress(): void;
  testID?: string;
};

export function PaymentMethodRow({
  id,
  tag,
  isSelected,
  testID = `payment-method-${id}`,
  ...row
}: PaymentMethodRowProps) {
  const arrow = isSelected === undefined ? <Icon name="ArrowRight" color={IconColor.IconAlternative} /> : undefined;
  return <ListItem {...row} titleEndAccessory={tag} isSelected={isSelected} endAccessory={arrow} testID={testID} />;
}
