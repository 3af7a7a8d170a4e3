import type { Backend, Surroundings } from '../backend';
import { notFound } from '../backend';
import { endpoints } from '../route';

const document = (world: Surroundings, title: string) => ({
  title,
  url: `${world.originOf('card')}/${title.toLowerCase().replaceAll(' ', '-')}`,
});

/** The product's own card back end: where each issuer serves, with the documents that hold there. */
export function createCard(world: Surroundings) {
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
      }),
      empty: () => ({ body: { regions: [] } }),
      wrong: () => ({ body: { regions: 'all' } }),
    },
    pages: ({ path }) => ({ headers: { 'content-type': 'text/plain' }, body: `A document of the card: ${path}` }),
  } satisfies Backend;
}
