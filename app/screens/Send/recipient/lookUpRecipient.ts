import { type Hex, isEthAddress, toChecksumAddress } from '@nembra/primitives';
import { isEnsName, resolveEnsName } from '~/util/ens';
import { openTable } from '~/util/tables';
import type { RecipientAnswer, RecipientLookUp, RecipientQuestion } from '../tables';

const ENS: RecipientLookUp = {
  takes: ({ name }) => isEnsName(name),
  async resolve({ name }) {
    const address = await resolveEnsName(name);
    return address && { address };
  },
};

const lookUps = openTable('send', 'recipientLookUps', { ens: () => ENS });

type FoundRecipient = RecipientAnswer & { address: Hex };

/**
 * Resolves a name to an address. An error ends the search, because a later lookup could return another owner's address.
 */
export async function lookUpRecipient(question: RecipientQuestion): Promise<FoundRecipient | undefined> {
  for (const lookUp of findLookUps(question)) {
    const found = await lookUp.resolve(question);
    if (!found) continue;
    if (!isEthAddress(found.address)) throw new Error('A name was answered with something that is no address');
    return { ...found, address: toChecksumAddress(found.address) };
  }
  return undefined;
}

export function isRecipientName(question: RecipientQuestion): boolean {
  return question.name !== '' && !isEthAddress(question.name) && findLookUps(question).length > 0;
}

function findLookUps(question: RecipientQuestion): RecipientLookUp[] {
  return lookUps.lines().flatMap(([, lookUp]) => (lookUp.takes(question) ? [lookUp] : []));
}
