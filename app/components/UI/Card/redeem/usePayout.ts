import { type CardRewardWallet, isAnswerLost, type OpenCardPayout } from '@nembra/card-controller';
import { isYoungerThan } from '@nembra/controller-host';
import { ToastSeverity, toast } from '@nembra/design-system';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { MINUTE, SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import { selectOpenCardPayouts } from '~/selectors/cardController';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { cardQueries } from '../queries/cardQueries';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { judgePayout } from './judgePayout';

const LOOK_MS = 5 * SECOND;
/** A request can reach the issuer after the wallet has given up waiting for the answer. */
const LATE_MS = MINUTE;

const MODES = {
  cashback: {
    walletOptions: cardQueries.cashback.walletOptions,
    readWallet: () => EngineHolder.context.CardController.getCashbackWallet(),
    withdraw: (amount: string) => EngineHolder.context.CardController.withdrawCashback({ amount }),
  },
  credit: {
    walletOptions: cardQueries.credit.walletOptions,
    readWallet: () => EngineHolder.context.CardController.getCreditWallet(),
    withdraw: (amount: string) => EngineHolder.context.CardController.withdrawCredit({ amount }),
  },
} as const;

export type PayoutMode = keyof typeof MODES;

/**
 * Reads what the issuer owes the user, and pays it out. If the answer to a payout is lost, only the issuer's balance
 * shows what became of it. Until that is known, `isUnconfirmed` is true and nothing more is paid out.
 */
export function usePayout(mode: PayoutMode) {
  const { walletOptions, readWallet, withdraw } = MODES[mode];
  const client = useQueryClient();
  const wallet = useQuery(walletOptions());
  const open = useSelector(selectOpenCardPayouts)?.[mode];
  const isMounted = useIsMounted();
  const [isBusy, setIsBusy] = useState(false);
  const [failure, setFailure] = useState<string>();
  useInterval(() => open && void look(open), { delay: open && !isBusy ? LOOK_MS : undefined, immediate: true });

  /** Never returns an answer that was requested earlier, as the query could. */
  async function readNow(): Promise<CardRewardWallet> {
    const now = await readWallet();
    client.setQueryData(walletOptions().queryKey, now);
    return now;
  }

  /** Returns false if the payout has already been ended, for example by a look that was faster. */
  function end({ requestedAt }: OpenCardPayout): boolean {
    const { CardController } = EngineHolder.context;
    if (CardController.openPayouts?.[mode]?.requestedAt !== requestedAt) return false;
    CardController.setOpenPayout(mode, undefined);
    return true;
  }

  /** Looks what became of a payout, and says it once it is known. `refusal` is the issuer's answer, if there was one. */
  async function look(payout: OpenCardPayout, refusal?: unknown): Promise<void> {
    const isOver = refusal !== undefined || !isYoungerThan(LATE_MS, payout.requestedAt);
    const now = await readNow().catch(() => undefined);
    const verdict = now && judgePayout({ amount: payout.amount, balance: now.balance, isOver });
    if (!verdict || !isMounted.current || !end(payout)) return;
    if (verdict === 'withdrawn') {
      toast({ title: strings('card.redeem.withdrawn'), severity: ToastSeverity.Success });
    } else if (verdict === 'not_withdrawn' && refusal) setFailure(getCardProviderErrorMessage(refusal));
    else setFailure(strings(`card.redeem.${verdict}`));
  }

  async function payOut(shown: string, describe: (amount: string) => string): Promise<void> {
    const { CardController } = EngineHolder.context;
    // The balance can only show what became of the payout if it was known just before.
    const { balance: amount } = await readNow();
    // What was earned since is paid out too.
    if (Number(amount) < Number(shown)) return setFailure(strings('card.redeem.not_withdrawn'));
    if (CardController.openPayouts?.[mode]) return;
    const payout = { amount, requestedAt: Date.now() };
    CardController.setOpenPayout(mode, payout);
    try {
      await flushPersistence('CardController');
    } catch (problem) {
      end(payout);
      throw problem;
    }
    try {
      await withdraw(amount);
    } catch (problem) {
      report(problem);
      // A refusal is no proof: phones can send a request twice, and the second one fails because the first has worked.
      return look(payout, isAnswerLost(problem) ? undefined : problem);
    }
    if (end(payout)) toast({ title: describe(amount), severity: ToastSeverity.Success });
    await wallet.refetch();
  }

  const report = (problem: unknown) =>
    AppLogger.error(problem, { tags: { feature: 'card' }, context: { name: 'CardRedeemScreen', data: { mode } } });

  return {
    wallet,
    isBusy,
    isUnconfirmed: open !== undefined && !isBusy,
    failure,
    /** Pays out `shown`, or more if more is owed by now. `describe` gives the text for a payout that was confirmed. */
    redeem: async (shown: string, describe: (amount: string) => string): Promise<void> => {
      if (isBusy || open) return;
      setIsBusy(true);
      setFailure(undefined);
      await payOut(shown, describe).catch((problem) => {
        report(problem);
        setFailure(getCardProviderErrorMessage(problem));
      });
      setIsBusy(false);
    },
  };
}
