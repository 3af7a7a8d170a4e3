import { afterEach, expect, it } from 'vitest';
import { gatherTables } from '~/util/tables';
import type { RecipientLookUp } from '../tables';
import { lookUpRecipient } from './lookUpRecipient';

const OWNER = `0x${'11'.repeat(20)}`;
const STRANGER = `0x${'22'.repeat(20)}`;
const answering = (resolve: RecipientLookUp['resolve']) => () => ({ takes: () => true, resolve });

afterEach(() => gatherTables({}));

it.each([
  { first: 'knows it', resolve: async () => ({ address: OWNER }), found: OWNER },
  { first: 'does not know it', resolve: async () => undefined, found: STRANGER },
  { first: 'fails', resolve: () => Promise.reject(new Error('offline')), found: 'failure' },
  { first: 'answers nonsense', resolve: async () => ({ address: '0x11' }), found: 'failure' },
])('resolves a name to $found when the first lookup $first', async ({ resolve, found }) => {
  const recipientLookUps = { first: answering(resolve), second: answering(async () => ({ address: STRANGER })) };
  gatherTables({ send: () => ({ recipientLookUps }) });
  const answer = lookUpRecipient({ name: 'ada.example', chainId: '0x1' });
  expect(await answer.then((recipient) => recipient?.address).catch(() => 'failure')).toBe(found);
});
