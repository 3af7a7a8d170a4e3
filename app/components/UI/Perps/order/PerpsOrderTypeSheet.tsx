import { type BottomSheetRef, Icon, IconSize, ListItem, useTailwind } from '@nembra/design-system';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';
import type { PerpsOrderForm } from './orderForm';

export const PLAIN_ORDER_TYPES = ['market', 'limit'] as const;
/** All order types, including trigger orders. */
export const ALL_ORDER_TYPES = [
  ...PLAIN_ORDER_TYPES,
  'stop_market',
  'stop_limit',
  'take_profit_market',
  'take_profit_limit',
] as const;

export const writeOrderType = (type: PerpsOrderForm['type']): string => strings(`perps.order.${type}`);

/** Chooses between a market order and the other order types. */
export function PerpsOrderTypeSheet<Type extends PerpsOrderForm['type']>({
  types,
  type: chosen,
  onChoose,
  onClose,
}: {
  types: readonly Type[];
  type: PerpsOrderForm['type'];
  onChoose: (type: Type) => void;
  onClose: () => void;
}) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('perps.order.type')} goBack={onClose} testID={ids.TYPE_SHEET}>
      {types.map((type) => (
        <ListItem
          key={type}
          title={writeOrderType(type)}
          description={strings(`perps.order.type_${type}_text`)}
          // The descriptions of stop and take profit orders only differ at the end, so they are not cut.
          descriptionProps={{ numberOfLines: undefined }}
          startAccessory={
            <OrderTypeStartAccessory
              icon={type.endsWith('limit') ? 'Target' : 'Flash'}
              testID={`${ids.TYPE_OPTION}${type}`}
            />
          }
          isSelected={type === chosen}
          onPress={() => {
            onChoose(type);
            sheet.current?.onCloseBottomSheet();
          }}
          testID={`${ids.TYPE_OPTION}${type}`}
        />
      ))}
    </TitledSheet>
  );
}

function OrderTypeStartAccessory({ icon, testID }: { icon: 'Flash' | 'Target'; testID: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('h-10 w-10 items-center justify-center')} testID={`${testID}-icon`}>
      <Icon name={icon} size={IconSize.Lg} />
    </View>
  );
}
