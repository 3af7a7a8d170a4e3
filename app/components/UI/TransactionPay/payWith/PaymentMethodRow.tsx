import { Icon, IconColor, ListItem } from '@nembra/design-system';
import type { ReactNode } from 'react';

export type PaymentMethodRowProps = {
  id: string;
  avatar: ReactNode;
  title: string;
  /** Beside the title, such as the tag of the token that was used last. */
  tag?: ReactNode;
  description?: string;
  value?: string;
  subvalue?: string;
  /** Absent for a row that is no choice and only leads on. */
  isSelected?: boolean;
  isDisabled?: boolean;
  onPress(): void;
  testID?: string;
};

/** One way to pay. */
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
