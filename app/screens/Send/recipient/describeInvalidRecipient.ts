import { resemblesAddress } from '@nembra/primitives';
import { getPunctuation } from '~/locales/getPunctuation';
import { strings } from '~/locales/i18n';
import { collectConfusables, getConfusablesExplanations } from '~/util/confusables';
import { derivePredefinedRecipientParams } from '../derivePredefinedRecipientParams';

/** Why a text is neither an EVM address nor a name that can be looked up. */
export function describeInvalidRecipient(text: string): string {
  // Among plain characters, a zero or a one is no disguise.
  const disguised = collectConfusables(text).filter((point) => !/[ -~]/.test(point));
  if (disguised.length > 0) {
    return strings('send.invalid.look_alike', {
      details: getConfusablesExplanations(disguised).join(getPunctuation().comma),
    });
  }
  if (resemblesAddress(text)) return strings('send.invalid.checksum');
  if (derivePredefinedRecipientParams(text)) return strings('send.invalid.other_chain');
  return strings('address_book.invalid_address');
}
