/*
 * Answers address screening from one in-memory set of blocked addresses. The set is filled from
 * the test wallets when the backend is created, read by the normal scenario and changed by the
 * block command, so a change shows in the next normal answer.
 */
import * as v from 'valibot';
import { testWallets } from '../../wallets';
import { type Backend, command } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';

/** Screens addresses: POST /v1/wallets with `{addresses}`. One of the ready wallets is blocked. */
export function createCompliance() {
  // Lower case is the form stored here, and every later lookup, addition and removal converts too,
  // so differently capitalised spellings of an address match.
  const blocked = new Set(testWallets.blocked.addresses.map((address) => address.toLowerCase()));
  return {
    scenarios: {
      normal: endpoints({
        'POST /v1/wallets': ({ body }) => {
          const { addresses } = readInput(v.object({ addresses: v.array(v.string()) }), body);
          return { body: addresses.map((address) => ({ address, blocked: blocked.has(address.toLowerCase()) })) };
        },
      }),
      empty: () => ({ body: [] }),
      wrong: () => ({ body: [{ address: 7, blocked: 'no' }] }),
    },
    commands: {
      block: command({
        input: v.object({ address: v.string(), isBlocked: v.optional(v.boolean(), true) }),
        run: ({ address, isBlocked }) => {
          if (isBlocked) blocked.add(address.toLowerCase());
          else blocked.delete(address.toLowerCase());
        },
        button: { label: 'Block an address', example: { address: testWallets.funded.addresses[0] } },
      }),
    },
  } satisfies Backend;
}
