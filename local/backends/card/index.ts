import * as v from 'valibot';
import type { Backend, Surroundings } from '../backend';
import { command, notFound } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';

const document = (world: Surroundings, title: string) => ({
  title,
  url: `${world.originOf('card')}/${title.toLowerCase().replaceAll(' ', '-')}`,
});

/** The product's card back end: the countries of each issuer, with the legal documents for each. */
export function createCard(world: Surroundings) {
  const waitlist: { email: string; country: string }[] = [];
  const describe = (code: string) => ({
    code,
    generalTermsOfUse: document(world, 'Terms of use'),
    privacyPolicy: document(world, 'Privacy policy'),
    disclosures: [document(world, 'Fees')],
    marketCompliance: [document(world, 'Complaints')],
  });
  const regions: Record<string, string[] | undefined> = { baanx: ['DE', 'GB', 'US'], immersve: ['AU', 'NZ'] };
  return {
    scenarios: {
      normal: endpoints({
        'GET /v1/providers/:provider/supported-regions': ({ values: [provider = ''] }) => {
          const codes = regions[provider];
          return codes ? { body: { regions: codes.map(describe) } } : notFound;
        },
        'POST /v1/waitlist': ({ body }) => {
          waitlist.push(readInput(v.object({ email: v.pipe(v.string(), v.email()), country: v.string() }), body));
          return { status: 201, body: {} };
        },
      }),
      empty: () => ({ body: { regions: [] } }),
      wrong: () => ({ body: { regions: 'all' } }),
    },
    commands: { readWaitlist: command({ input: v.object({}), run: () => waitlist }) },
    pages: ({ path }) => ({ headers: { 'content-type': 'text/plain' }, body: `A document of the card: ${path}` }),
  } satisfies Backend;
}
