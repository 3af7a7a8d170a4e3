import { AvatarIcon, type BottomSheetRef, useTailwind } from '@nembra/design-system';
import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { PaymentMethodRow, PayTokenList, useTokenRows } from '~/components/UI/TransactionPay';
import { KestlyticsEvents } from '~/core/Analytics';
import { getPerpsController } from '~/core/Perps';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import type { PayToken } from '~/selectors/payTokens';
import { eventTracker } from '~/util/analytics';
import { formatPerpsFunds } from '~/util/perps';
import { usePerpsLiveAccount } from '../hooks/usePerpsLiveAccount';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';
import { useOrderPayTokens } from './useOrderPayTokens';

const { INTERACTION_TYPE } = PERPS_EVENT_VALUE;

const report = (type: string, properties?: object) =>
  eventTracker.track(KestlyticsEvents.PERPS_UI_INTERACTION, {
    [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: type,
    ...properties,
  });

/** Chooses what pays for orders: the perps balance, or a token of the account. */
export function PerpsPayWithSheet({ onClose }: { onClose: () => void }) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const mask = useMask();
  const { account } = usePerpsLiveAccount();
  const { tokens, payToken } = useOrderPayTokens();
  const toRow = useTokenRows();
  const hasChanged = useRef(false);
  useEffect(() => report(INTERACTION_TYPE.PAYMENT_TOKEN_SELECTOR), []);

  const choose = (token: PayToken | undefined) => () => {
    hasChanged.current = token !== payToken;
    getPerpsController()?.setSelectedPaymentToken(token ?? null);
    sheet.current?.onCloseBottomSheet();
  };
  const leave = () => {
    const current = { [PERPS_EVENT_PROPERTY.CURRENT_TOKEN]: payToken?.symbol };
    if (!hasChanged.current) report(INTERACTION_TYPE.PAYMENT_TOKEN_SELECTOR_DISMISSED, current);
    onClose();
  };
  return (
    <TitledSheet ref={sheet} title={strings('perps.order.pay_with')} goBack={leave} testID={ids.PAY_WITH_SHEET}>
      <View style={tw('gap-3')}>
        <PaymentMethodRow
          id="perps-balance"
          avatar={<AvatarIcon iconName="Infinity" size="lg" />}
          title={strings('perps.order.perps_balance')}
          value={account ? mask(formatPerpsFunds(account.spendableBalance)) : undefined}
          isSelected={!payToken}
          onPress={choose(undefined)}
          testID={ids.PAY_WITH_BALANCE}
        />
        <PayTokenList
          tokens={tokens}
          toRow={(token) => ({ ...toRow(token), isSelected: token === payToken, onPress: choose(token) })}
        />
      </View>
    </TitledSheet>
  );
}
