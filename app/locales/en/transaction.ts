export default {
  tokenContractAddressWarning_1: 'This is the address of a ',
  tokenContractAddressWarning_2: "token's contract",
  tokenContractAddressWarning_3: '. What is sent there is usually lost.',
} as const;
