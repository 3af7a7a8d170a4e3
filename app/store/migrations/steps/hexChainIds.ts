/*
 * Rewrites chain ids in the stored state from decimal text to hex, both in chainId fields and in
 * object keys. Fields are changed in place, while objects keyed by chain are rebuilt by
 * convertKeys and assigned back. Both ways go through toHexChainId, which is exported for single
 * values.
 */
import { isRecord, toHex } from '@nembra/primitives';
import { defineMigration, recordAt, recordsOf, type Stored } from './defineMigration';
import { decimalStringMigrations } from './from0to22';

/** Converts decimal chain ids to hex wherever later versions still read them. */
export const useHexChainIds = defineMigration(29, ({ bg }) => {
  const network = recordAt(bg, 'NetworkController');
  convertField(recordAt(network, 'providerConfig'));
  for (const [, configuration] of recordsOf(network?.networkConfigurations)) convertField(configuration);

  const book = recordAt(bg, 'AddressBookController');
  if (isRecord(book?.addressBook)) {
    for (const [, contacts] of recordsOf(book.addressBook)) {
      for (const [, contact] of recordsOf(contacts)) convertField(contact);
    }
    book.addressBook = convertKeys(book.addressBook);
  }

  const transactions = recordAt(bg, 'TransactionController');
  for (const list of [transactions?.transactions, transactions?.submitHistory]) {
    for (const [, transaction] of recordsOf(list)) convertField(transaction);
  }

  // Some lists are sorted by chain and then by account, others the other way round.
  for (const name of ['TokensController', 'NftController']) {
    const controller = recordAt(bg, name) ?? {};
    for (const [field, lists] of recordsOf(controller)) {
      if (!field.startsWith('all')) continue;
      // Both levels go through convertKeys, so the chain may be the outer or the inner key. Keys
      // that are not decimal, such as account addresses, come out unchanged.
      controller[field] = convertKeys(
        Object.fromEntries(
          Object.entries(lists).map(([key, inner]) => [key, isRecord(inner) ? convertKeys(inner) : inner]),
        ),
      );
    }
  }
});

function convertField(record: Stored | undefined): void {
  if (record && 'chainId' in record) record.chainId = toHexChainId(record.chainId);
}

function convertKeys(byChainId: Stored): Stored {
  const converted: Stored = {};
  for (const [chainId, value] of Object.entries(byChainId)) {
    const key = String(toHexChainId(chainId));
    const present = converted[key];
    // Two keys can become one, as '1' and '0x1' do. Integer-like keys are listed first, so fields
    // stored under '0x1' replace the same fields from '1'.
    converted[key] = isRecord(present) && isRecord(value) ? { ...present, ...value } : value;
  }
  return converted;
}

/**
 * Gives back anything that is not decimal as it came, so callers must check the result. Example:
 * 137 and '137' both become '0x89'.
 */
export function toHexChainId(chainId: unknown): unknown {
  const text = String(chainId);
  return decimalStringMigrations.test(text) ? toHex(text) : chainId;
}
