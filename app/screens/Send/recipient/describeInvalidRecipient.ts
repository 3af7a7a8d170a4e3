import { isNearlyAddress, resemblesAddress } from '@nembra/primitives';
import { getPunctuation } from '~/locales/getPunctuation';
import { strings } from '~/locales/i18n';
import { collectConfusables, getConfusablesExplanations } from '~/util/confusables';
import { derivePredefinedRecipientParams } from '../derivePredefinedRecipientParams';

/** Explains why a text is neither an EVM address nor a name that can be looked up. */
export function describeInvalidRecipient(text: string): string {
  // Plain ASCII characters such as 0 and 1 are not treated as imitations of letters.
  const disguised = collectConfusables(text).filter((point) => !/[ -~]/.test(point));
  if (disguised.length > 0) {
    return strings('send.invalid.look_alike', {
      details: getConfusablesExplanations(disguised).join(getPunctuation().comma),
    });
  }
  if (resemblesAddress(text)) return strings('send.invalid.checksum');
  if (isNearlyAddress(text)) return strings('multichain_accounts.invalid_address');
  if (derivePredefinedRecipientParams(text)) return strings('send.invalid.other_chain');
  return strings('address_book.invalid_address');
}
