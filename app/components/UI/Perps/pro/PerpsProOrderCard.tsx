import { KeyValueRow, ListItem, SectionHeader, SensitiveText, TextButton, useTailwind } from '@nembra/design-system';
import type { PerpsOrder } from '@nembra/perps-controller';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatProOrderCardTimestamp } from '~/util/perps';
import { getOrderListDisplay } from '../orders/orderDisplay';
import { isLimitOrderEditable } from '../orders/orderRules';
import { EditButton } from '../parts/EditButton';

/** An open order that can be changed and cancelled in the list. */
export function PerpsProOrderCard({
  order,
  title,
  isBusy,
  onPress,
  onCancel,
  onEdit,
  testID,
}: {
  order: PerpsOrder;
  title: ReactNode;
  /** True while another order is being changed or cancelled. */
  isBusy: boolean;
  onPress: () => void;
  onCancel: () => void;
  onEdit: (field: 'price' | 'size') => void;
  testID: string;
}) {
  const tw = useTailwind();
  const isHidden = useSelector(selectPrivacyMode);
  const { title: label, description: size, valueText, subvalueText } = getOrderListDisplay(order);
  const canEdit = isLimitOrderEditable(order) && !isBusy;
  const editButton = (field: 'price' | 'size') =>
    canEdit ? (
      <EditButton
        label={strings(`perps.pro_positions_panel.edit_${field}`)}
        onPress={() => onEdit(field)}
        testID={`${testID}-${field}`}
      />
    ) : null;
  return (
    <View style={tw('py-3')} testID={testID}>
      <SectionHeader
        title={title}
        endAccessory={
          // The future exits of an order do not exist yet, so they cannot be cancelled.
          order.isSynthetic ? null : (
            <TextButton onPress={onCancel} isDisabled={isBusy} testID={`${testID}-cancel`}>
              {strings('perps.order_details.cancel')}
            </TextButton>
          )
        }
      />
      <ListItem
        title={label}
        description={formatProOrderCardTimestamp(order.timestamp)}
        onPress={onPress}
        testID={`${testID}-details`}
      />
      <KeyValueRow keyLabel={subvalueText} value={valueText} valueEndAccessory={editButton('price')} />
      <KeyValueRow
        keyLabel={strings('perps.order_details.size')}
        value={<SensitiveText isHidden={isHidden}>{size}</SensitiveText>}
        valueEndAccessory={editButton('size')}
      />
    </View>
  );
}
