import type { AccountGroupObject } from '@nembra/account-tree-controller';
import {
  buildDelegationTokenList,
  type CardFundingToken,
  caipChainIdToNetwork,
  FundingStatus,
  UNLIMITED_SPENDING_AMOUNT,
} from '@nembra/card-controller';
import { ToastSeverity, toast } from '@nembra/design-system';
import { EthScope, getHexEvmChainId, isSameAddress, toTokenMinimalUnit } from '@nembra/primitives';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import type { BigNumber } from 'bignumber.js';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { formatUnits } from 'viem';
import { SECOND } from '~/constants/time';
import {
  ApprovalRefusedError,
  describeWaitingApproval,
  finishSpendingDelegation,
  isForSameToken,
  readAllowance,
  type SpendingDelegation,
  spendFirst,
  submitSpendingDelegation,
  toMoneyAccountShares,
  UserCancelledError,
} from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { useCardSDK } from '~/hooks/useCardSDK';
import { useIsMounted } from '~/hooks/useIsMounted';
import { useMoneyShareWorth } from '~/hooks/useMoneyShareWorth';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import {
  selectInternalAccountByAccountGroupAndScope,
  selectSelectedAccountGroup,
} from '~/selectors/accountTreeController';
import {
  selectCardActiveProviderId,
  selectCardFundingTokens,
  selectCardHomeDataStatus,
  selectWaitingCardApprovalId,
} from '~/selectors/cardController';
import { getInternalAccountByAddress } from '~/util/address';
import { CardActions } from '~/util/card';
import { AppLogger } from '~/util/logger';
import { moneyRoundBalance } from '~/util/money';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { usePriorityToken } from '../hooks/usePriorityToken';
import { trackCardButton } from '../util/trackCardButton';
import { formatLimit, getLimitUnit } from './limitAmounts';
import { useGetDelegationSettings } from './useGetDelegationSettings';
import { useViewEvent } from './useViewEvent';

const { CARD } = RouteNames;
/** The issuer's data are a moment behind the chain. */
const ISSUER_PAUSE_MS = 3 * SECOND;
const CARD_CHAINS = Object.keys(caipChainIdToNetwork);

/** The limit: undefined before a choice, an amount in the token's `getLimitUnit`, or no limit. */
export type Limit = { type: 'amount'; amount: string } | { type: 'none' } | undefined;

type Failure = {
  text: string;
  /** The waiting approval that the text is about. The text changes with its state, and is gone once it has arrived. */
  approvalId?: string;
};

/** Holds the choices of the screen, and saves them on chain and with the issuer. */
export function useSpendingLimit() {
  const navigation = useNavigation<NavigationReference & { isFocused(): boolean; reset(state: object): void }>();
  const { flow, token: given } = useParams<NonNullable<RouteParams[typeof CARD.SPENDING_LIMIT]>>();
  const providerId = useSelector(selectCardActiveProviderId);
  const tokens = useSelector(selectCardFundingTokens);
  const hasHomeFailed = useSelector(selectCardHomeDataStatus) === 'error';
  const priorityToken = usePriorityToken();
  const holdings = useTokensWithBalance({ chainIds: CARD_CHAINS });
  const { sdk } = useCardSDK();
  const { fetchData, error: settingsError } = useGetDelegationSettings();
  const selectedGroup = useSelector(selectSelectedAccountGroup);
  const findAccount = useSelector(selectInternalAccountByAccountGroupAndScope);

  const [chosen, setChosen] = useState<CardFundingToken>();
  const [group, setGroup] = useState<AccountGroupObject>();
  const [typedLimit, setTypedLimit] = useState<Limit>();
  const [isSaving, setIsSaving] = useState(false);
  const [isSent, setIsSent] = useState(false);
  const isMounted = useIsMounted();
  const [failure, setFailure] = useState<Failure>();
  const waitingId = useSelector(selectWaitingCardApprovalId);
  const isDecided = useRef(false);
  useViewEvent({ flow, tokens });

  const choose = useCallback((token: CardFundingToken) => {
    isDecided.current = true;
    setChosen(token);
    setFailure(undefined);
    setTypedLimit(undefined);
  }, []);

  const chooseDefault = useCallback(async () => {
    if (isDecided.current) return;
    // The owner is compared too, because two accounts can hold the same token.
    const handedIn =
      given && tokens.find((token) => isSameToken(token, given) && isSameAddress(token.walletAddress, given.owner));
    if (handedIn) return choose(handedIn);
    // Right after the sign-in the tokens can still be those read from the chain, which nobody can be approved for.
    const isApprovable = ({ delegationContract }: CardFundingToken) => delegationContract !== null;
    if (priorityToken && isApprovable(priorityToken) && flow !== 'enable') return choose(priorityToken);
    let candidates = tokens.filter((one) => one.fundingStatus === FundingStatus.NotEnabled && isApprovable(one));
    if (candidates.length === 0) {
      const delegationSettings = await fetchData();
      const getSupportedTokens = (chainId: CardFundingToken['caipChainId']) =>
        sdk?.getSupportedTokensByChainId(chainId) ?? [];
      candidates = buildDelegationTokenList({ delegationSettings, getSupportedTokens });
    }
    const worthOf = (token: CardFundingToken) =>
      holdings.find((one) => isSameToken(token, { ...one, caipChainId: one.chainId }))?.tokenFiatAmount ?? 0;
    const [best] = [...candidates].sort((left, right) => worthOf(right) - worthOf(left));
    // The user may have chosen a token meanwhile.
    if (best && !isDecided.current) choose(best);
  }, [given, tokens, priorityToken, flow, fetchData, sdk, holdings, choose]);
  useEffect(() => {
    // The query shows the failure, with a way to try again.
    chooseDefault().catch(() => undefined);
  }, [chooseDefault]);

  useFocusEffect(
    useCallback(() => {
      // Another phone may have lowered the limit a moment ago.
      void EngineHolder.context.CardController.fetchCardHomeData({ force: true });
    }, []),
  );
  // Another phone may have changed the limit since the token was chosen.
  const current =
    chosen &&
    (tokens.find((one) => isSameToken(one, chosen) && isSameAddress(one.walletAddress, chosen.walletAddress)) ??
      chosen);
  const shareWorth = useMoneyShareWorth({ isNeeded: chosen?.isMoneyAccountEntry ?? false });
  /** The limit that the issuer has now. */
  const currentLimit = current && toLimit(current, shareWorth);
  const limit = typedLimit ?? currentLimit;

  const isHeld = chosen !== undefined && chosen.fundingStatus !== FundingStatus.NotEnabled;
  const account = findAccount(chosen?.caipChainId ?? EthScope.Mainnet, (group ?? selectedGroup)?.id);
  // A used-up limit is renewed for its own account, whichever account is selected.
  const isOtherChosen = group !== undefined && !isHeld && !chosen?.isMoneyAccountEntry;
  const owner = (isOtherChosen ? undefined : chosen?.walletAddress) || account?.address;

  const leave = () => {
    if (flow !== 'onboarding') goBackIfFocused(navigation);
    else if (navigation.isFocused()) {
      navigation.reset({ index: 0, routes: [{ name: CARD.HOME, params: { isNew: true } }] });
    }
  };

  /** If the user has left this page, the failure is shown in a toast. */
  const fail = (problem: Failure) => {
    if (isMounted.current) setFailure(problem);
    else toast({ title: problem.text, severity: ToastSeverity.Danger });
  };

  async function approve(delegation: SpendingDelegation): Promise<void> {
    const { CardController } = EngineHolder.context;
    const pending = CardController.pendingFunding;
    if (pending) {
      setIsSent(true);
      const failure = await finishSpendingDelegation().then(
        () => undefined,
        (error) => ({ error }),
      );
      // Another phone may have changed the limit since this approval.
      const isApproved =
        isForSameToken(pending, delegation) &&
        (await readAllowance(delegation)) === toTokenMinimalUnit(delegation.amount, pending.decimals);
      if (isApproved && !failure) return;
      const waiting = CardController.pendingFunding;
      // The new limit replaces the old one on chain, so an issuer that does not answer must not keep the higher one.
      const isInTheWay = waiting && !waiting.isRefused && !isForSameToken(waiting, delegation);
      if (failure && waiting && (isApproved || isInTheWay)) throw failure.error;
      setIsSent(false);
    }
    await submitSpendingDelegation(delegation, { onSent: () => setIsSent(true) });
  }

  async function run(delegation: Omit<SpendingDelegation, 'amount'>, limit: NonNullable<Limit>): Promise<void> {
    if (isSaving) return;
    const { CardController } = EngineHolder.context;
    setIsSaving(true);
    setIsSent(false);
    setFailure(undefined);
    try {
      await approve({ ...delegation, amount: await toTokenAmount(limit, delegation.token) });
    } catch (error) {
      setIsSaving(false);
      if (error instanceof UserCancelledError) {
        AppLogger.log('User cancelled the delegation transaction');
        return;
      }
      AppLogger.error(error, 'Failed to save spending limit');
      const waiting = describeWaitingApproval({ isOnLimitPage: isMounted.current });
      if (error instanceof ApprovalRefusedError) fail({ text: error.message });
      else if (waiting) fail({ text: waiting, approvalId: CardController.pendingFunding?.actionId });
      else if (!CardController.state.isAuthenticated) fail({ text: strings('card.card_authentication.prompt') });
      else fail({ text: strings('card.card_spending_limit.failed') });
      return;
    }
    // The limit is saved. A failure of the following refresh must not look like a failure to save, or users would
    // approve twice.
    await new Promise((resolve) => setTimeout(resolve, ISSUER_PAUSE_MS));
    CardController.invalidateFetch();
    await CardController.fetchCardHomeData({ force: true });
    const { token, owner } = delegation;
    // The user has chosen this token to pay first, or has linked the money account, which always does.
    if (given || (token.isMoneyAccountEntry && !isHeld)) {
      await spendFirst({ ...token, walletAddress: owner }).catch((error) =>
        AppLogger.error(error, 'The card does not pay from a new token first'),
      );
    }
    setIsSaving(false);
    leave();
    if (flow === 'onboarding') return;
    // The user may have typed another amount in the confirmation, or changed the limit on another phone.
    const description = await readAllowance(delegation).then(
      (allowance) => describeLimit(allowance, delegation.token, shareWorth),
      () => undefined,
    );
    toast({ title: strings('card.card_spending_limit.saved'), description, severity: ToastSeverity.Success });
  }

  function save(): void {
    trackCardButton(providerId, { action: CardActions.ENABLE_TOKEN_CONFIRM_BUTTON });
    const problem = findProblem({ token: chosen, owner, limit });
    setFailure(problem === undefined ? undefined : { text: problem });
    if (problem || !chosen || !owner || !limit) return;
    const network = caipChainIdToNetwork[chosen.caipChainId] ?? '';
    void run({ token: chosen, owner, currency: chosen.symbol, network }, limit);
  }

  return {
    flow,
    token: chosen,
    choose,
    isGiven: given !== undefined,
    owner,
    group: group ?? selectedGroup,
    setGroup,
    isHeld,
    limit,
    currentLimit,
    setLimit: (next: Limit) => {
      setFailure(undefined);
      setTypedLimit(next);
    },
    holding: holdings.find((one) => chosen && isSameToken(chosen, { ...one, caipChainId: one.chainId })),
    isSaving,
    /** The approval is sent and only waits for the chain, so the user can leave. */
    isOnItsWay: isSaving && isSent,
    failure: describeFailure(failure, waitingId),
    save,
    hasNoTokens: !chosen && (settingsError !== null || hasHomeFailed),
    retry: () => {
      void EngineHolder.context.CardController.fetchCardHomeData({ force: true });
      chooseDefault().catch(() => undefined);
    },
  };
}

function describeFailure(failure: Failure | undefined, waitingId: string | undefined): string | undefined {
  if (!failure?.approvalId) return failure?.text;
  return failure.approvalId === waitingId ? describeWaitingApproval({ isOnLimitPage: true }) : undefined;
}

function toLimit(token: CardFundingToken, shareWorth: BigNumber | undefined): Limit {
  if (token.fundingStatus === FundingStatus.Enabled) return { type: 'none' };
  const amount =
    token.fundingStatus === FundingStatus.Limited ? toTypedAmount(token.spendingCap, token, shareWorth) : undefined;
  return amount === undefined ? undefined : { type: 'amount', amount };
}

/** Undefined for the money account while the worth of its shares is unknown. */
const toTypedAmount = (amount: string, { isMoneyAccountEntry }: CardFundingToken, shareWorth: BigNumber | undefined) =>
  isMoneyAccountEntry ? shareWorth && moneyRoundBalance(shareWorth.times(amount)).toFixed() : amount;

async function toTokenAmount(limit: NonNullable<Limit>, { isMoneyAccountEntry }: CardFundingToken): Promise<string> {
  if (limit.type === 'none') return UNLIMITED_SPENDING_AMOUNT;
  return isMoneyAccountEntry ? toMoneyAccountShares(limit.amount) : limit.amount;
}

function describeLimit(
  allowance: bigint,
  token: CardFundingToken,
  shareWorth: BigNumber | undefined,
): string | undefined {
  const allowed = formatUnits(allowance, token.decimals ?? 0);
  if (Number(allowed) >= Number(UNLIMITED_SPENDING_AMOUNT)) return strings('card.card_spending_limit.no_limit');
  const amount = toTypedAmount(allowed, token, shareWorth);
  return amount && strings('card.card_spending_limit.up_to', { amount: formatLimit(amount, token) });
}

/** Returns why a choice cannot be saved, as a text for the user. */
export function findProblem({
  token,
  owner,
  limit,
}: {
  token: CardFundingToken | undefined;
  owner: string | undefined;
  limit: Limit;
}): string | undefined {
  if (!token || !owner) return strings('card.card_spending_limit.failed');
  if (!token.isMoneyAccountEntry && !getInternalAccountByAddress(owner))
    return strings('card.card_spending_limit.not_yours');
  if (!caipChainIdToNetwork[token.caipChainId]) return strings('card.card_spending_limit.unsupported_network');
  if (!limit) return strings('card.card_spending_limit.no_amount');
  return limit.type === 'amount' ? findAmountProblem(limit.amount, getLimitUnit(token)) : undefined;
}

export function findAmountProblem(
  amount: string,
  { decimals, symbol }: ReturnType<typeof getLimitUnit>,
): string | undefined {
  if (!/\d/.test(amount)) return strings('card.card_spending_limit.no_amount');
  const fraction = amount.split('.')[1] ?? '';
  return fraction.length > decimals
    ? strings('card.card_spending_limit.too_many_decimals', { symbol, decimals })
    : undefined;
}

const isSameToken = (
  token: CardFundingToken,
  { address, caipChainId }: { address: string; caipChainId: string },
): boolean =>
  // The wallet identifies Solana tokens by their asset id.
  isSameAddress(token.address, address.slice(address.lastIndexOf(':') + 1)) &&
  (token.caipChainId === caipChainId || getHexEvmChainId(token.caipChainId) === caipChainId);
