import { type BottomSheetRef, Icon, IconSize, ListItem, useTailwind } from '@nembra/design-system';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';
import type { PerpsOrderForm } from './orderForm';

const TYPES = [
  { type: 'market', icon: 'Flash', title: 'perps.order.market', text: 'perps.order.type_market_text' },
  { type: 'limit', icon: 'Target', title: 'perps.order.limit', text: 'perps.order.type_limit_text' },
] as const;

/** Asks whether an order is to be filled now, or at a price of the user's own. */
export function PerpsOrderTypeSheet({
  type: chosen,
  onChoose,
  onClose,
}: {
  type: PerpsOrderForm['type'];
  onChoose: (type: 'market' | 'limit') => void;
  onClose: () => void;
}) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('perps.order.type')} goBack={onClose} testID={ids.TYPE_SHEET}>
      {TYPES.map(({ type, icon, title, text }) => (
        <ListItem
          key={type}
          title={strings(title)}
          description={strings(text)}
          startAccessory={<OrderTypeStartAccessory icon={icon} testID={`${ids.TYPE_OPTION}${type}`} />}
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
