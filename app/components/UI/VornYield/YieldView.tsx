import {
  ButtonIconSize,
  CopyButton,
  Figure,
  FontFamily,
  FontWeight,
  Icon,
  IconColor,
  type IconName,
  IconSize,
  SectionDivider,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { renderShortAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { getVornWorth, UNKNOWN_AMOUNT, useMaskHeld } from '~/components/UI/VornCommerce';
import {
  LoadNotice,
  useVornBalances,
  useVornFiat,
  useVornPrivatePoints,
  useVornQuery,
  VornPage,
  type VornPageContext,
  VornTokenIcon,
} from '~/components/UI/VornProgramme';
import { useStoredVornProfile } from '~/components/UI/VornRegistration';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { buildSettings } from '~/platform/build-settings';
import { links } from '~/platform/links';
import { getDecimalMark } from '~/util/amounts';
import { ClipboardHelper } from '~/util/clipboard';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { formatVornInputAmount } from '~/util/vorn';
import { getVornSettlementDisplayTime } from '~/util/vorn/display-time';
import { formatPrivateYieldValue, getVornApiBalances } from '~/util/vorn/earning';
import { writeNumberOf } from '~/util/vorn/write-amounts';
import { useVornEarnings } from './ledgers';
import { PromotionSection } from './PromotionSection';
import { YieldViewTestIds as IDs } from './testIds';
import {
  EARNINGS_CATEGORIES,
  EARNINGS_KEYS,
  type EarningsKey,
  getApiBalancesBySymbol,
  getBalancesBySymbol,
  getEarningCategoryValue,
  getTotalEarnings,
  getTotalEarningsValue,
  privateCategorySummary,
  YIELD_SYMBOLS,
} from './yieldValues';

const ICONS: Record<EarningsKey, IconName> = {
  compound_pool: 'Plant',
  onchain_contribution: 'Link',
  referral: 'UserPlus',
  community: 'People',
};

/** What the programme has paid the wallet, by kind of earnings. */
export function YieldView() {
  return <VornPage testID={IDs.CONTAINER}>{(context) => <Yield {...context} />}</VornPage>;
}

function Yield(context: VornPageContext) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const maskHeld = useMaskHeld();
  const { config } = context;
  const isPrivate = config.accountingMode === 'PRIVATE_POINTS';
  const earnings = useVornEarnings(context);
  const points = useVornPrivatePoints(context);
  const total = getTotalEarnings(earnings.data);
  const worth = total && toFiat(getVornWorth(BigInt(total.amountRaw), config));
  const written = isPrivate
    ? writeNumberOf(formatPrivateYieldValue(points.data?.lifetimeIssuedUWad, 2))
    : getTotalEarningsValue(earnings.data);
  const [amount = UNKNOWN_AMOUNT, unit] = written.split(' ');
  const isEmpty = amount === '0';
  const describe = (key: EarningsKey) =>
    isPrivate
      ? writeNumberOf(formatPrivateYieldValue(privateCategorySummary(points.data?.categories, key)?.amountUWad, 2))
      : getEarningCategoryValue(earnings.data, EARNINGS_CATEGORIES[key].category);
  const read = isPrivate ? points : earnings;
  return (
    <View style={tw('gap-5')}>
      <View>
        <Figure
          amount={maskHeld(amount)}
          unit={unit ?? 'VORN'}
          hasQuietDecimals
          decimalMark={getDecimalMark(locale)}
          testID={IDs.TOTAL_EARNINGS}
        />
        <Text color={TextColor.TextAlternative}>
          {worth ? strings('yield.worth', { worth: maskHeld(worth) }) : strings('yield.earned')}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pt-4">
          {strings('yield.next_settlement', { time: getVornSettlementDisplayTime() })}
        </Text>
      </View>
      {read.isError ? (
        <View testID={IDs.DATA_UNAVAILABLE}>
          <LoadNotice {...read} />
        </View>
      ) : null}
      {isEmpty ? (
        <Text color={TextColor.TextAlternative} testID={IDs.EMPTY_STATE}>
          {strings('yield.empty')}
        </Text>
      ) : null}
      <Categories describe={(key) => maskHeld(describe(key))} />
      <SectionDivider />
      <SectionErrorBoundary label="VORN balances">
        <WalletBalances {...context} />
      </SectionErrorBoundary>
      <Invitation {...context} />
      <SectionErrorBoundary label="VORN promotion">
        <PromotionSection {...context} />
      </SectionErrorBoundary>
    </View>
  );
}

function Categories({ describe }: { describe(key: EarningsKey): string }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<{ navigate(name: string, params: object): void }>();
  const isEnlarged = useIsTextEnlarged();
  const [current, setCurrent] = useState<EarningsKey>();
  const open = (category: EarningsKey) => {
    setCurrent(category);
    navigate(RouteNames.VORN_EARNINGS_DETAIL, { category });
  };
  return (
    <View>
      {EARNINGS_KEYS.map((key) => (
        <Touchable
          key={key}
          accessibilityRole="button"
          onPress={() => open(key)}
          pressedStyle={tw('opacity-50')}
          testID={IDs.CATEGORY(key)}
          style={tw('min-h-14 flex-row items-center gap-3')}
        >
          <Icon name={ICONS[key]} size={IconSize.Lg} color={IconColor.IconAlternative} />
          <View style={tw('flex-1', !isEnlarged && 'flex-row items-center gap-3')}>
            <View
              style={isEnlarged ? undefined : [tw('flex-1'), { minWidth: 112 }]}
              testID={current === key ? IDs.CURRENT_CATEGORY : undefined}
            >
              <Text fontWeight={FontWeight.Medium}>{strings(`yield.categories.${key}`)}</Text>
            </View>
            <Text
              fontWeight={FontWeight.Medium}
              style={isEnlarged ? undefined : { maxWidth: '50%', textAlign: 'right' }}
            >
              {describe(key)}
            </Text>
          </View>
          <Icon name="ArrowRight" size={IconSize.Md} color={IconColor.IconAlternative} />
        </Touchable>
      ))}
    </View>
  );
}

/**
 * Balances of the programme's tokens on its chain. While the chain cannot be asked, the back end's figures are used.
 */
function WalletBalances(context: VornPageContext) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const { config, wallet, isConnected } = context;
  const { data: held, isError } = useVornBalances(config, wallet, { enabled: isConnected });
  const { data: told } = useVornQuery(context, 'balances', getVornApiBalances, { enabled: isError && !held });
  const assets = [config, ...(config.paymentRoutes ?? [])].flatMap(({ paymentAssets = [] }) => paymentAssets);
  const tokens = new Map([
    [config.vornToken.toLowerCase(), { symbol: 'VORN', decimals: config.vornDecimals }],
    [config.usdtToken.toLowerCase(), { symbol: 'USDT', decimals: config.usdtDecimals }],
    ...assets.map(
      ({ tokenAddress, assetId: symbol, decimals }) => [tokenAddress.toLowerCase(), { symbol, decimals }] as const,
    ),
  ]);
  const balances = held
    ? getBalancesBySymbol(
        [...tokens].map(([address, { symbol, decimals }]) => {
          const raw = held[address];
          return { symbol, balance: raw === undefined ? undefined : formatVornInputAmount(raw, decimals) };
        }),
      )
    : told && getApiBalancesBySymbol(told);
  return (
    <View style={tw('gap-3')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings('yield.in_wallet')}
      </Text>
      <View style={tw('flex-row flex-wrap gap-y-3')}>
        {YIELD_SYMBOLS.map((symbol) => (
          <View key={symbol} style={[tw('flex-row items-center gap-2'), { width: '50%' }]}>
            <VornTokenIcon symbol={symbol} size="sm" />
            <Text style={{ flexShrink: 1 }} testID={IDs.BALANCE(symbol)}>
              <Text fontWeight={FontWeight.Medium}>
                {maskHeld(writeNumberOf(balances?.[symbol]?.replaceAll(',', '') ?? UNKNOWN_AMOUNT))}
              </Text>
              <Text color={TextColor.TextAlternative}>{` ${symbol}`}</Text>
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

function Invitation({ config, wallet }: VornPageContext) {
  const tw = useTailwind();
  const inviter = useStoredVornProfile(wallet, config.chainId).profile?.inviterWallet;
  const { vornDownloadUrl } = buildSettings;
  const row = tw('min-h-11 flex-row flex-wrap items-center justify-between gap-x-4');
  return (
    <View>
      {inviter ? (
        <View style={row}>
          <Text color={TextColor.TextAlternative}>{strings('yield.invited_by')}</Text>
          <View style={tw('flex-row items-center gap-2')}>
            <Text
              variant={TextVariant.BodySm}
              fontFamily={FontFamily.Mono}
              accessibilityLabel={inviter}
              testID={IDs.INVITER_WALLET}
            >
              {renderShortAddress(inviter)}
            </Text>
            <CopyButton
              copyText={inviter}
              onCopy={ClipboardHelper.setString}
              accessibilityLabel={strings('yield.copy_inviter')}
              size={ButtonIconSize.Sm}
              iconColor={IconColor.PrimaryDefault}
              testID={IDs.COPY_INVITER_WALLET}
            />
          </View>
        </View>
      ) : null}
      <Touchable
        accessibilityRole="link"
        onPress={() => links.open(vornDownloadUrl)}
        pressedStyle={tw('opacity-50')}
        testID={IDs.DOWNLOAD_LINK}
        style={row}
      >
        <Text color={TextColor.TextAlternative}>{strings('yield.download_link')}</Text>
        <View style={tw('shrink flex-row items-center gap-2')}>
          <Text variant={TextVariant.BodySm} numberOfLines={1} style={{ flexShrink: 1 }}>
            {vornDownloadUrl.replace(/^https:\/\//, '')}
          </Text>
          <Icon name="Export" size={IconSize.Md} color={IconColor.PrimaryDefault} />
        </View>
      </Touchable>
    </View>
  );
}
