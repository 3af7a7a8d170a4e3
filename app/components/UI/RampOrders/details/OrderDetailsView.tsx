import {
  Box,
  Button,
  CopyButton,
  Figure,
  FontFamily,
  FontWeight,
  Icon,
  IconColor,
  KeyValueRow,
  Screen,
  SectionDivider,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import type { ReactElement, ReactNode } from 'react';
import type { RefreshControlProps } from 'react-native';
import { useSelector } from 'react-redux';
import {
  ActivityDetailsAccountValue,
  ActivityDetailsBlockExplorerButton,
  ActivityDetailsNetworkValue,
  useActivityNetworkName,
} from '~/components/UI/Activity';
import { openProviderPage } from '~/components/UI/Ramp';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { ClipboardHelper } from '~/util/clipboard';
import { formatDateAndTime } from '~/util/intl';
import { getCaipChainIdFromCryptoCurrency } from '~/util/ramps';
import { getOrderTitle, getPrice, writeCrypto, writeMoney } from '../formatOrder';
import type { OrderFacts } from '../orderFacts';
import { RampsOrderDetailsSelectorsIDs as IDs } from '../testIds';
import { OrderProgress } from './OrderProgress';

type OrderDetailsViewProps = {
  order: OrderFacts;
  onBack?(): void;
  onClose?(): void;
  /** Whether the crypto of a sale has been sent. */
  hasSent?: boolean;
  /** The button for the next step, above the provider's support. */
  action?: ReactNode;
  onExplorerPress?(url: string): void;
  refreshControl?: ReactElement<RefreshControlProps>;
};

/** All details of an order, whichever service it comes from. */
export function OrderDetailsView({
  order,
  onBack,
  onClose,
  hasSent,
  action,
  onExplorerPress,
  refreshControl,
}: OrderDetailsViewProps) {
  const { account, chainId, code, cryptoSymbol, currency, fees, fiatAmount, isSale, provider, txHash } = order;
  const caipChainId = getCaipChainIdFromCryptoCurrency({ network: { chainId } });
  const price = getPrice(order);
  const isHidden = useSelector(selectPrivacyMode);
  const mask = useMask();
  const write = (sum: OrderFacts['fiatAmount']) => {
    const text = writeMoney(sum, order);
    return text && mask(text);
  };
  const words = isSale ? 'sell' : 'buy';
  return (
    <Screen
      title={getOrderTitle(order)}
      testID={IDs.CONTAINER}
      onBack={onBack}
      backButtonProps={{ testID: IDs.BACK_BUTTON }}
      onClose={onClose}
      closeButtonProps={{ testID: IDs.CLOSE_BUTTON }}
      refreshControl={refreshControl}
      footer={
        <Box gap={3}>
          {action}
          {order.supportUrl ? (
            <Button
              variant="secondary"
              size="lg"
              isFullWidth
              startIconName="Help"
              onPress={() => void openProviderPage(order.supportUrl, provider)}
            >
              {strings('ramps_order_details.contact_support', { provider: provider ?? '' })}
            </Button>
          ) : null}
          {caipChainId && txHash ? (
            <ActivityDetailsBlockExplorerButton chainId={caipChainId} hash={txHash} isQuiet onOpen={onExplorerPress} />
          ) : null}
        </Box>
      }
    >
      <Figure amount={writeCrypto(order) ?? '…'} unit={cryptoSymbol} isHidden={isHidden} testID={IDs.TOKEN_AMOUNT} />
      <Text color={TextColor.TextAlternative}>
        {strings(`ramps_order_details.summary.${words}`, {
          amount: write(fiatAmount) ?? currency,
          method: order.paymentMethod ?? provider ?? strings('ramps_order_details.provider'),
          time: formatDateAndTime(order.createdAt),
        })}
      </Text>
      <OrderProgress order={order} hasSent={hasSent} />
      {account && caipChainId ? (
        <KeyValueRow
          keyLabel={strings(isSale ? 'activity_details.from' : 'activity_details.to')}
          keyTextProps={{ style: { flexShrink: 0 } }}
          value={<ActivityDetailsAccountValue address={account} chainId={caipChainId} />}
        />
      ) : null}
      {caipChainId ? <NetworkRow chainId={caipChainId} /> : null}
      {price ? (
        <>
          <SectionDivider twClassName="my-3" />
          <KeyValueRow
            keyLabel={strings('ramps_order_details.price', {
              symbol: cryptoSymbol,
              price: writeMoney(price.ofOne, order) ?? '',
            })}
            value={write(price.worth)}
          />
          {fees ? <KeyValueRow keyLabel={strings('ramps_order_details.fees')} value={write(fees)} /> : null}
          <KeyValueRow keyLabel={strings(`ramps_order_details.total.${words}`)} value={write(fiatAmount)} />
        </>
      ) : null}
      <SectionDivider twClassName="my-3" />
      {provider ? (
        <KeyValueRow
          keyLabel={strings('ramps_order_details.provider')}
          value={<ProviderValue name={provider} url={order.orderUrl} />}
        />
      ) : null}
      <KeyValueRow
        keyLabel={strings('ramps_order_details.order_id')}
        value={
          <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono}>
            {code.length > 14 ? `${code.slice(0, 6)}…${code.slice(-4)}` : code}
          </Text>
        }
        valueEndAccessory={
          <CopyButton
            size="sm"
            copyText={code}
            iconColor={IconColor.PrimaryDefault}
            onCopy={ClipboardHelper.setString}
            accessibilityLabel={strings('ramps_order_details.copy_order_id')}
          />
        }
      />
    </Screen>
  );
}

function NetworkRow({ chainId }: { chainId: string }) {
  const name = useActivityNetworkName(chainId);
  return (
    <KeyValueRow
      keyLabel={strings('activity_details.network')}
      value={<ActivityDetailsNetworkValue chainId={chainId} name={name} />}
    />
  );
}

/** The provider's name, with a link to the order on its own page if there is one. */
function ProviderValue({ name, url }: { name: string; url?: string }) {
  const tw = useTailwind();
  if (!url) return <Text fontWeight={FontWeight.Medium}>{name}</Text>;
  return (
    <Touchable
      accessibilityRole="link"
      onPress={() => void openProviderPage(url, name)}
      style={tw('min-h-10 flex-row items-center gap-2')}
    >
      <Text fontWeight={FontWeight.Medium} color={TextColor.PrimaryDefault}>
        {name}
      </Text>
      <Icon name="Export" size="sm" color={IconColor.PrimaryDefault} />
    </Touchable>
  );
}
