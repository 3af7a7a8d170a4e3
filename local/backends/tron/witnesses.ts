import { utils } from 'tronweb';

const KINDS = { representative: 1, partner: 2, candidate: 3 } as const;

const named = (name: string, kind: keyof typeof KINDS, annualizedRate: string, place: number) => ({
  address: utils.address.fromHex(`41${`a${place}`.repeat(20)}`),
  name,
  type: KINDS[kind],
  /** The yearly earnings of voters, in percent. */
  annualizedRate,
});

/** The witnesses, for whom holders of staked coins can vote. */
export const witnesses = [
  named('Lantern', 'representative', '4.62', 1),
  named('Quarry', 'representative', '4.38', 2),
  named('Meridian', 'representative', '4.05', 3),
  named('Oxbow', 'partner', '3.10', 4),
  named('Tallow', 'candidate', '0', 5),
];

export const isWitness = (hexAddress: string): boolean =>
  witnesses.some(({ address }) => utils.address.toHex(address).toLowerCase() === hexAddress);
