export const collectibleTexts = {
  add: 'Add',
  added: 'NFT added',
  address_cant_be_empty: "Enter the collection's address.",
  address_must_be_valid: "That isn't an address. It has 42 characters and begins with 0x.",
  address_must_be_smart_contract: 'There is no collection at this address. Check the network too.',
  token_id_cant_be_empty: "Enter the NFT's number.",
  failure: {
    address: "That isn't an address.",
    'token-id': 'The number has to be whole, such as 4821.',
    'no-nft': 'This is no collection of NFTs on {{network}}.',
    'not-owned': "The selected account doesn't own this NFT on {{network}}.",
    unreachable: "{{network}} isn't answering. Try again.",
  },
} as const;
