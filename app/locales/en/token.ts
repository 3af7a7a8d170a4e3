export const tokenTexts = {
  unknown: 'Unknown token',
  stock: 'Stock',
  thousand_abbreviation: 'K',
  million_abbreviation: 'M',
  billion_abbreviation: 'B',
  trillion_abbreviation: 'T',
  contract_address: 'Contract address',
  copy_contract_address: 'Copy the contract address {{address}}',
  token_decimal: 'Decimals',
  token_list: 'Token lists',
  price: 'Price',
  market: {
    marketCap: 'Market cap',
    totalVolume: 'Volume in 24 hours',
    circulatingSupply: 'In circulation',
    dilutedMarketCap: 'Fully diluted value',
    allTimeHigh: 'All-time high',
    allTimeLow: 'All-time low',
  },
  unverified: 'Not verified',
  unverified_description:
    'Anybody can make a token and give it any name. This one may be worth nothing. Its contract is {{address}}.',
  poses_as_coin:
    "This token calls itself {{ticker}}, but it isn't the coin of {{network}}. Anybody can give a token any name.",
} as const;
