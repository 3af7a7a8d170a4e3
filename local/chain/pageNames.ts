/** ENS names on the local Ethereum that lead to web pages, with the content id of each. */
export const pageNames = {
  'lighthouse.eth': { codec: 'ipfs', id: 'bafybeiaofjkgleqcru7ppuzlxggjvqal652iejn3avzlpsxjhpdfwvcv3a' },
  'tide.eth': { codec: 'ipns', id: 'k51qzi5uqu5dipklqpo2uq7advlajxx5wxob8mwyqbxb5zu4htblc4bjipy834' },
  'buoy.eth': { codec: 'swarm', id: 'b0'.repeat(32) },
} as const;
