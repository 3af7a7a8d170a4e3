/*
 * Defines how the confirmation screen presents two kinds of transaction. The conversion view is
 * built by createPayView, with callbacks that derive the token, starting amount and stage from the
 * transaction; the claim view is a plain object with its own title.
 */
import type { Hex } from '@nembra/primitives';
import { CustomAmountStage, createPayView } from '~/components/UI/TransactionPay';
import { KUSD_TOKEN } from '~/constants/kusd';
import { strings } from '~/locales/i18n';
import type { ConfirmationView } from '~/screens/Confirmations';
import { findConversionDraft, readConversionUsd } from '../conversion/conversionAmount';
import { KusdClaimInfo } from './KusdClaimInfo';
import { KusdConversionInfoRoot } from './KusdConversionInfoRoot';

/** Confirmation that converts another token to kUSD. */
export const kusdConversionView = createPayView(
  {
    title: 'earn.kusd_conversion.title',
    // The address and chain come after the spread, so the transaction's own values win over those
    // of KUSD_TOKEN.
    getToken: ({ chainId, txParams }) => ({ ...KUSD_TOKEN, address: txParams.to as Hex, chainId }),
    getInitialUsd: (transaction) => {
      // A zero amount gives undefined, so no starting amount is set. toFixed without arguments
      // avoids exponent notation: 0.0000001 doesn't become 1e-7.
      const usd = readConversionUsd(transaction);
      return usd.isZero() ? undefined : usd.toFixed();
    },
    // The stage of a kept draft comes first; otherwise a zero amount opens the input and any other
    // goes straight to review.
    getInitialStage: (transaction) =>
      findConversionDraft(transaction.id)?.stage ??
      (readConversionUsd(transaction).isZero() ? CustomAmountStage.AmountInput : CustomAmountStage.Review),
  },
  { Info: KusdConversionInfoRoot },
);

export const kusdClaimView: ConfirmationView = {
  Info: KusdClaimInfo,
  getTitle: () => ({ title: strings('earn.kusd_claim.title') }),
};
