import { ListItem } from '@nembra/design-system';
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
  isSelected?: boolean;
  isDisabled?: boolean;
  onPress(): void;
  testID?: string;
};

/** One way to pay. */
export function PaymentMethodRow({
  id,
  tag,
  isSelected = false,
  testID = `payment-method-${id}`,
  ...row
}: PaymentMethodRowProps) {
  return <ListItem {...row} titleEndAccessory={tag} isSelected={isSelected} testID={testID} />;
}
