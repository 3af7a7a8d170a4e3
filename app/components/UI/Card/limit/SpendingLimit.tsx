import {
  AvatarAccount,
  AvatarIcon,
  Button,
  ChoiceRow,
  Figure,
  FontFamily,
  HelpText,
  HelpTextSeverity,
  Icon,
  IconColor,
  type IconName,
  ProgressRuler,
  Screen,
  SectionDivider,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { isSameAddress, renderShortAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ErrorView } from '~/components/UI/Ramp';
import { TokenAvatar } from '~/components/UI/Tokens';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { AccountPickerSheet, getAvatarAccountVariant } from '~/screens/Accounts';
import { selectAccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';
import { selectCardHomeData } from '~/selectors/cardController';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectAvatarAccountType } from '~/selectors/settings';
import { formatAmountMaxPrecision, formatFiat, getDecimalMark } from '~/util/amounts';
import { nameOfAsset } from '../home/CardAssetItem';
import { CardImage } from '../home/CardImage';
import { createAssetSelectionModalNavigationDetails } from '../sheets/navigationDetails';
import { SpendingLimitSelectors as ids } from '../testIds';
import { getCardTokenDisplay } from '../util/tokenDisplay';
import { LimitSheet } from './LimitSheet';
import { formatLimit, getLimitedSymbol } from './limitAmounts';
import { useSpendingLimit } from './useSpendingLimit';

/** Lets the user choose how much of which token the card may spend. Exactly that is approved for the issuer. */
export function SpendingLimit() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const form = useSpendingLimit();
  const { token, owner, group, isHeld, isGiven, limit, currentLimit, holding, isSaving, isOnItsWay, failure } = form;
  const card = useSelector(selectCardHomeData)?.card;
  const [isTyping, setIsTyping] = useState(false);
  const [isChoosingAccount, setIsChoosingAccount] = useState(false);
  const avatarType = getAvatarAccountVariant(useSelector(selectAvatarAccountType));
  // The money account is not in the list of accounts, and cannot be exchanged for another one.
  const isMoneyAccount = token?.isMoneyAccountEntry ?? false;
  const isOwnerGiven = isHeld || isMoneyAccount;
  const ownerName = useSelector(selectAccountGroupWithInternalAccounts).find(({ accounts }) =>
    accounts.some(({ address }) => owner !== undefined && isSameAddress(address, owner)),
  )?.metadata.name;
  const currency = useSelector(selectCurrentCurrency);
  const mask = useMask();
  // Enlarged, the notice would leave no room for the page above it, so it scrolls with the page.
  const isTextEnlarged = useIsTextEnlarged();
  const scroll = useRef<ScrollView>(null);
  const hasNotice = failure !== undefined || isOnItsWay;
  useEffect(() => {
    if (isTextEnlarged && hasNotice) scroll.current?.scrollTo({ y: 0 });
  }, [isTextEnlarged, hasNotice]);

  if (!token) {
    return (
      <Screen title={strings('card.card_spending_limit.title')} onBack={goBack}>
        {form.hasNoTokens ? (
          <View testID={ids.ERROR_CONTAINER}>
            <ErrorView
              title={strings('card.card_spending_limit.no_tokens')}
              description={strings('card.card_home.failed_text')}
            />
            <Button variant="secondary" twClassName="self-center" onPress={form.retry} testID={ids.RETRY_BUTTON}>
              {strings('card.try_again')}
            </Button>
          </View>
        ) : (
          <View style={tw('gap-4')} testID={ids.LOADING_INDICATOR}>
            <Skeleton height={64} width={220} />
            <Skeleton height={40} />
            <Skeleton height={40} />
          </View>
        )}
      </Screen>
    );
  }

  const symbol = getLimitedSymbol(token);
  const amount = limit?.type === 'amount' ? limit.amount : undefined;
  const isNumber = amount !== undefined && /\d/.test(amount);
  const held = Number(holding?.balance ?? 0);
  const share = isNumber && held > 0 ? Number(amount) / held : undefined;
  const rate = holding?.currencyExchangeRate;
  const worth =
    isNumber && rate !== undefined
      ? formatFiat(new BigNumber(amount).times(rate), currency.toUpperCase(), 2)
      : undefined;
  const limitText = limit
    ? limit.type === 'none'
      ? strings('card.card_spending_limit.no_limit')
      : strings('card.card_spending_limit.up_to', { amount: formatLimit(limit.amount, token) })
    : strings('card.card_spending_limit.choose_amount');
  const promises: [IconName, string][] = [
    ['Wallet', strings('card.card_spending_limit.stays')],
    [
      'Lock',
      strings(
        limit?.type === 'none' ? 'card.card_spending_limit.takes_any' : 'card.card_spending_limit.takes_no_more',
        { symbol },
      ),
    ],
  ];
  if (currentLimit?.type === 'amount') {
    promises.push([
      'Undo',
      strings('card.card_spending_limit.replaces', { amount: formatLimit(currentLimit.amount, token) }),
    ]);
  }

  const notice = failure ? (
    <HelpText severity={HelpTextSeverity.Danger} showIcon>
      {failure}
    </HelpText>
  ) : isOnItsWay ? (
    <HelpText severity={HelpTextSeverity.Info} showIcon>
      {strings('card.card_spending_limit.on_its_way')}
    </HelpText>
  ) : null;

  return (
    <>
      <Screen
        scrollRef={scroll}
        title={strings('card.card_spending_limit.title')}
        onBack={isSaving && !isOnItsWay ? undefined : goBack}
        headerEndAccessory={
          card ? (
            <View style={tw('flex-row items-center gap-2')}>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {card.lastFour}
              </Text>
              <View style={{ width: 44, aspectRatio: 851 / 540 }}>
                <CardImage type={card.type} status={card.status} />
              </View>
            </View>
          ) : undefined
        }
        footer={
          <>
            {isTextEnlarged ? null : notice}
            <Button size="lg" isFullWidth isLoading={isSaving} onPress={form.save} testID={ids.CONFIRM_BUTTON}>
              {strings('controls.confirm')}
            </Button>
          </>
        }
      >
        {isTextEnlarged && notice ? <View style={tw('pb-6')}>{notice}</View> : null}
        {limit?.type === 'none' ? (
          <Text variant={TextVariant.DisplayMd}>{strings('card.card_spending_limit.no_limit')}</Text>
        ) : isMoneyAccount ? (
          <Figure amount={formatLimit(isNumber ? amount : '0', token)} decimalMark={getDecimalMark(locale)} />
        ) : (
          <Figure amount={isNumber ? formatAmountMaxPrecision(locale, amount) : '0'} unit={symbol} />
        )}
        <Text color={TextColor.TextAlternative} twClassName="pb-6">
          {worth
            ? strings('card.card_spending_limit.in_all_worth', { amount: worth })
            : strings('card.card_spending_limit.in_all')}
        </Text>
        {share === undefined ? null : (
          <View style={tw('gap-2 pb-6')}>
            <ProgressRuler
              progress={share}
              accessibilityLabel={strings('card.card_spending_limit.share_label')}
              accessibilityValueText={`${Math.round(share * 100)}%`}
            />
            <View style={tw('flex-row flex-wrap justify-between gap-x-4')}>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {share > 1
                  ? strings('card.card_spending_limit.more_than_held', { symbol })
                  : strings('card.card_spending_limit.share', { percent: Math.round(share * 100), symbol })}
              </Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={tw('ml-auto')}>
                {mask(formatLimit(holding?.balance ?? '0', token))}
              </Text>
            </View>
          </View>
        )}
        <ChoiceRow
          avatar={<AvatarAccount address={owner ?? ''} variant={avatarType} size="lg" />}
          label={strings('card.card_spending_limit.account_label')}
          value={isMoneyAccount ? strings('card.money_account') : (ownerName ?? renderShortAddress(owner ?? ''))}
          detail={renderShortAddress(owner ?? '')}
          detailProps={{ fontFamily: FontFamily.Mono, variant: TextVariant.BodySm }}
          isDisabled={isSaving}
          onPress={isOwnerGiven ? undefined : () => setIsChoosingAccount(true)}
          testID={isMoneyAccount ? ids.ACCOUNT_ROW_MONEY_ACCOUNT : isHeld ? ids.ACCOUNT_ROW_LOCKED : ids.ACCOUNT_ROW}
        />
        <ChoiceRow
          avatar={<TokenAvatar {...getCardTokenDisplay(token)} />}
          label={strings('card.card_spending_limit.token_label')}
          value={nameOfAsset({ ...token, symbol, isMoneyAccountEntry: false })}
          isDisabled={isSaving}
          onPress={
            isGiven
              ? undefined
              : () => navigate(...createAssetSelectionModalNavigationDetails({ onSelect: form.choose }))
          }
          testID={isGiven ? ids.TOKEN_ROW_LOCKED : ids.TOKEN_ROW}
        />
        <ChoiceRow
          avatar={<AvatarIcon iconName="Speedometer" />}
          label={strings('card.card_spending_limit.limit_label')}
          value={limitText}
          isDisabled={isSaving}
          onPress={() => setIsTyping(true)}
          testID={ids.SPENDING_LIMIT_ROW}
        />
        <View style={tw('gap-4 pt-4')}>
          <SectionDivider />
          {promises.map(([icon, text]) => (
            <View key={icon} style={tw('flex-row items-center gap-3')}>
              <Icon name={icon} color={IconColor.IconAlternative} />
              <Text twClassName="flex-1">{text}</Text>
            </View>
          ))}
        </View>
      </Screen>
      {isTyping ? (
        <LimitSheet token={token} limit={limit} onChange={form.setLimit} onClose={() => setIsTyping(false)} />
      ) : null}
      {isChoosingAccount ? (
        <AccountPickerSheet
          label={strings('card.card_spending_limit.account_label')}
          selectedAccountGroup={group}
          onSelectAccount={form.setGroup}
          chainId={token.caipChainId}
          onClose={() => setIsChoosingAccount(false)}
        />
      ) : null}
    </>
  );
}
