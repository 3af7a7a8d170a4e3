import { createTimestampTerms, ROOT_AUTHORITY, SIGNABLE_DELEGATION_TYPED_DATA } from '@nembra/delegation-controller';
import { type Hex, renderShortAddress } from '@nembra/primitives';
import { type ContractAddresses, createErc20TokenPeriodicCaveats } from '@nembra/vantro-permissions-controller';
import { BANK, permitContracts, screenedAddresses } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { type Abi, encodeFunctionData, maxUint256, parseAbi, parseSignature } from 'viem';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { expect, it, onTestFinished } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { startScreening } from '~/core/SecurityAlerts';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { getDeleVantroEnvironment } from '~/util/transactions';
import {
  ConfirmationSelectorsIDs as IDs,
  ConfirmationInfoComponentIDs as Infos,
  ConfirmationRowComponentIDs as Rows,
} from '../testIds';

const SITE = 'https://harbor.example';
const byId = (testId: string) => page.getByTestId(testId);
const see = (testId: string, text: string | RegExp) => expect.element(byId(testId)).toHaveTextContent(text);
const gone = (testId: string) => expect.element(byId(testId)).not.toBeInTheDocument();
const stranger = () => privateKeyToAddress(generatePrivateKey());

const { dollar, mute, sharedAllowances, ticket } = permitContracts;
const member = (name: string, type: string) => ({ name, type });
const uints = (...names: string[]) => names.map((name) => member(name, 'uint256'));

const PERMIT = [member('owner', 'address'), member('spender', 'address'), ...uints('value', 'nonce', 'deadline')];
const permitOf = ({ name, address }: { name: string; address: Hex }, message: object) => ({
  types: { Permit: PERMIT },
  primaryType: 'Permit',
  domain: { name, version: '1', chainId: 1, verifyingContract: address },
  message: { nonce: 0, deadline: 4_102_444_800, ...message },
});

const DETAILS = [member('token', 'address'), ...uints('amount')];
const PERMIT_DETAILS = [
  member('token', 'address'),
  member('amount', 'uint160'),
  member('expiration', 'uint48'),
  member('nonce', 'uint48'),
];

const sharedDomain = { name: 'Permit2', chainId: 1, verifyingContract: sharedAllowances };

async function openSigner() {
  const wallet = await openPayingWallet();
  const { from } = wallet;
  const sign = (data: unknown, origin = SITE) => {
    const request = { method: 'eth_signTypedData_v4', origin, networkClientId: 'mainnet', params: [from, data] };
    const signing = Engine.context.SignatureController.newUnsignedTypedMessage(
      { from, data },
      startScreening(request),
      'V4',
    );
    signing.catch(() => undefined);
    return signing;
  };
  const send = async (address: Hex, signature: string, functionName: string, args: unknown[]) => {
    const { chain } = wallet;
    const abi = parseAbi([signature]) as never;
    const hash = await chain.writeContract({ account: BANK, chain: null, address, abi, functionName, args } as never);
    await chain.mine({ blocks: 1 });
    expect(await chain.waitForTransactionReceipt({ hash })).toMatchObject({ status: 'success' });
  };
  const allowanceOf = (token: Hex, spender: Hex) =>
    wallet.chain.readContract({
      address: token,
      abi: parseAbi(['function allowance(address, address) view returns (uint256)']),
      functionName: 'allowance',
      args: [from, spender],
    });
  return { ...wallet, sign, send, allowanceOf };
}

async function reject(signing: Promise<string>) {
  const refusal = expect(signing).rejects.toMatchObject({ code: 4001 });
  await byId(IDs.CANCEL_BUTTON).click();
  await refusal;
  await gone(IDs.CONTAINER);
}

it('signs permits that the contracts accept for exactly the amounts shown', async () => {
  const { sign, send, allowanceOf, chain, from } = await openSigner();
  const spender = stranger();
  const signing = sign(permitOf(dollar, { owner: from, spender, value: '0xbebc20' }));
  await see(IDs.TITLE, /harbor.example.*permission to take your tokens/);
  await see(Rows.ALLOWANCE, '12.5 PUSD');
  await see(Rows.APPROVAL, `Permission for${renderShortAddress(spender)}`);
  await see(Rows.APPROVAL, /Can be used untilJan 1, 2100, 12:00\sAM UTC/);
  await byId(IDs.CONFIRM_BUTTON).click();
  const { v, r, s } = parseSignature((await signing) as Hex);
  await send(dollar.address, 'function permit(address, address, uint256, uint256, uint8, bytes32, bytes32)', 'permit', [
    from,
    spender,
    12_500_000n,
    4_102_444_800n,
    Number(v),
    r,
    s,
  ]);
  expect(await allowanceOf(dollar.address, spender)).toBe(12_500_000n);
  await gone(IDs.CONTAINER);

  const details = { token: ticket.address, amount: '7', expiration: '281474976710655', nonce: 0 };
  const single = { details, spender, sigDeadline: maxUint256.toString() };
  const shared = sign({
    types: {
      PermitSingle: [member('details', 'PermitDetails'), member('spender', 'address'), ...uints('sigDeadline')],
      PermitDetails: PERMIT_DETAILS,
    },
    primaryType: 'PermitSingle',
    domain: sharedDomain,
    message: single,
  });
  await see(Rows.ALLOWANCE, '7 PTICKET');
  await see(Rows.APPROVAL, /Permission endsNo end date.*Can be used untilNo end date/);
  await byId(IDs.CONFIRM_BUTTON).click();
  const tuple =
    '((address token, uint160 amount, uint48 expiration, uint48 nonce) details, address spender, uint256 sigDeadline)';
  await send(sharedAllowances, `function permit(address owner, ${tuple} single, bytes signature)`, 'permit', [
    from,
    single,
    await shared,
  ]);
  const abi = parseAbi(['function allowance(address, address, address) view returns (uint160, uint48, uint48)']);
  const given = {
    address: sharedAllowances,
    abi,
    functionName: 'allowance',
    args: [from, ticket.address, spender],
  } as const;
  expect(await chain.readContract(given)).toEqual([7n, 281474976710655, 1]);
});

it('describes what a delegation allows, and only if its contract enforces the limits', async () => {
  const { from, sign } = await openSigner();
  const environment = getDeleVantroEnvironment(1);
  const enforcers = environment.caveatEnforcers as Record<string, Hex>;
  const names = [
    'NonceEnforcer',
    'ERC20PeriodTransferEnforcer',
    'ERC20StreamingEnforcer',
    'ApprovalRevocationEnforcer',
  ];
  const others = ['ExactCalldataEnforcer', 'NativeTokenPeriodTransferEnforcer', 'NativeTokenStreamingEnforcer'];
  // The local chain has none of these contracts.
  const added = [...names, ...others].filter((name) => !enforcers[name]);
  for (const name of added) enforcers[name] = stranger();
  onTestFinished(() => {
    for (const name of added) delete enforcers[name];
  });
  const contracts = {
    erc20PeriodTransferEnforcer: enforcers.ERC20PeriodTransferEnforcer,
    valueLteEnforcer: enforcers.ValueLteEnforcer,
  } as ContractAddresses;
  const data = {
    tokenAddress: dollar.address,
    periodAmount: '0xbebc20',
    periodDuration: 604_800,
    startTime: 1,
  } as const;
  const terms = createErc20TokenPeriodicCaveats({ permission: { data }, contracts });
  const until = createTimestampTerms({ afterThreshold: 0, beforeThreshold: 4_102_444_800 });
  const caveats = [
    ...terms,
    { enforcer: enforcers.NonceEnforcer, terms: `0x${'0'.repeat(64)}` },
    { enforcer: enforcers.TimestampEnforcer, terms: until },
  ].map(({ enforcer, terms: limits }) => ({ enforcer, terms: limits }));
  const delegate = stranger();
  const ask = (verifyingContract: Hex) =>
    sign(
      {
        types: SIGNABLE_DELEGATION_TYPED_DATA,
        primaryType: 'Delegation',
        domain: { name: 'DelegationManager', version: '1', chainId: 1, verifyingContract },
        message: { delegate, delegator: from, authority: ROOT_AUTHORITY, caveats, salt: '1' },
      },
      'npm:@nembra/permissions-provider',
    );

  const signing = ask(environment.DelegationManager);
  await see(IDs.TITLE, 'permission to take your tokens');
  await see(Rows.APPROVAL, /They may take12\.5 PUSD.*How oftenEvery week/);
  await see(Rows.APPROVAL, `Permission for${renderShortAddress(delegate)}`);
  await see(Rows.APPROVAL, /Permission endsJan 1, 2100, 12:00\sAM UTC/);
  await reject(signing);

  const unbound = ask(stranger());
  await expect.element(byId(Infos.SIGN_TYPED_DATA_V3V4)).toBeVisible();
  await gone(Rows.APPROVAL);
  await reject(unbound);
});

it('reads every form of permit, and invents no amount', async () => {
  const { from, sign } = await openSigner();
  const spender = stranger();
  const all = permitOf(dollar, { owner: from, spender, value: maxUint256.toString(), deadline: maxUint256.toString() });
  const dai = {
    ...permitOf(dollar, { holder: from, spender, expiry: 0, allowed: true }),
    types: {
      Permit: [
        member('holder', 'address'),
        member('spender', 'address'),
        ...uints('nonce', 'expiry'),
        member('allowed', 'bool'),
      ],
    },
  };
  const loan = {
    ...permitOf(dollar, { delegatee: spender, value: 3_000_000 }),
    types: { DelegationWithSig: [member('delegatee', 'address'), ...uints('value', 'nonce', 'deadline')] },
    primaryType: 'DelegationWithSig',
  };
  const savings = {
    ...permitOf(dollar, { owner: from, manager: spender, isAllowed: true, expiry: 4_102_444_800 }),
    types: {
      Authorization: [
        member('owner', 'address'),
        member('manager', 'address'),
        member('isAllowed', 'bool'),
        ...uints('nonce', 'expiry'),
      ],
    },
    primaryType: 'Authorization',
  };
  const raise = {
    ...permitOf(dollar, { owner: from, spender, increment: 4_000_000, validBefore: 4_102_444_800 }),
    types: {
      IncreaseAllowanceWithAuthorization: [
        member('owner', 'address'),
        member('spender', 'address'),
        ...uints('increment', 'validBefore', 'nonce'),
      ],
    },
    primaryType: 'IncreaseAllowanceWithAuthorization',
  };
  const carry = (signature: string, ...args: unknown[]) => ({
    ...permitOf(dollar, {
      from,
      functionSignature: encodeFunctionData({ abi: parseAbi([`function ${signature}` as string]) as Abi, args }),
    }),
    types: { MetaTransaction: [...uints('nonce'), member('from', 'address'), member('functionSignature', 'bytes')] },
    primaryType: 'MetaTransaction',
  });
  const permitted = [dollar, ticket].map(({ address }) => ({ token: address, amount: 3_000_000 }));
  const batch = {
    types: {
      PermitBatchTransferFrom: [
        member('permitted', 'TokenPermissions[]'),
        member('spender', 'address'),
        ...uints('nonce', 'deadline'),
      ],
      TokenPermissions: DETAILS,
    },
    primaryType: 'PermitBatchTransferFrom',
    domain: sharedDomain,
    message: { permitted, spender, nonce: 0, deadline: 1 },
  };
  for (const [data, testId, words] of [
    [{ ...all, domain: { ...all.domain, chainId: undefined } }, Infos.SIGN_TYPED_DATA_V3V4, 'NetworkAny network'],
    [all, Rows.APPROVAL, /All your PUSD.*Can be used untilNo end date/],
    [
      all,
      Rows.MESSAGE,
      /valueUnlimited.*deadline115792089237316195423570985008687907853269984665640564039457584007913129639935/,
    ],
    [dai, Rows.APPROVAL, /All your PUSD.*Can be used untilNo end date/],
    [{ ...dai, message: { ...dai.message, allowed: false } }, Rows.APPROVAL, 'Nothing any more'],
    [loan, Rows.APPROVAL, /3 PUSD/],
    [savings, Rows.APPROVAL, /All your PUSD/],
    [raise, Rows.APPROVAL, /4 PUSD/],
    [carry('approve(address, uint256)', spender, 6_000_000n), Rows.APPROVAL, /6 PUSD/],
    [carry('transfer(address, uint256)', spender, 6_000_000n), Rows.SIMULATION_DETAILS, /You send6 PUSD/],
    [
      carry('safeTransferFrom(address, address, uint256)', from, spender, 7n),
      Rows.SIMULATION_DETAILS,
      /You send.*#7.*To/,
    ],
    [permitOf(dollar, { owner: from, spender, value: 0 }), IDs.CONTAINER, /Remove permission.*Nothing any more/],
    [permitOf(mute, { owner: from, spender, value: 5 }), Rows.APPROVAL, 'An unreadable amount of MUTE'],
    [permitOf(mute, { owner: from, spender, value: 5 }), Rows.MESSAGE, /valueIn the token's smallest unit5/],
    [batch, Rows.APPROVAL, /take3 PUSD.*take3,000,000 PTICKET.*take it once/],
    [batch, Rows.MESSAGE, /amountIn the token's smallest unit3000000/],
  ] as const) {
    const signing = sign(data);
    await see(testId, words);
    await reject(signing);
  }
});

it('shows a permit whatever the decoding service returns, and never shows a missing answer as "no changes"', async () => {
  const { app, from, sign } = await openSigner();
  const control = controlWorld(worldUrl);
  const spender = stranger();
  const permit = permitOf(dollar, { owner: from, spender, value: 1_500_000 });
  const note = { ...permit, types: { Permit: [member('text', 'string')] }, message: { text: 'Hello' } };
  try {
    for (const scenario of ['down', 'silent', 'wrong', 'empty'] as const) {
      await control.setScenario('signature-decoding', scenario);
      const signing = sign(permit);
      await see(Rows.APPROVAL, /1.5 PUSD.*2100/);
      await reject(signing);
      if (scenario === 'silent') continue;
      const other = sign(note);
      await see(Infos.SIGN_TYPED_DATA_V3V4, "Vornel couldn't work out");
      await reject(other);
    }
  } finally {
    await control.setScenario('signature-decoding', 'normal');
  }
  Engine.context.PreferencesController.setUseTransactionSimulations(false);
  const signing = sign(permit);
  await see(Rows.APPROVAL, /1.5 PUSD.*2100/);
  await reject(signing);
  EngineService.flushState();
  expect(app.store.getState().engine.backgroundState.SignatureController?.signatureRequests).toEqual({});
});

it('shows what an order gives and brings, and warns of a malicious recipient', async () => {
  const { from, sign } = await openSigner();
  const item = [
    ...uints('itemType'),
    member('token', 'address'),
    ...uints('identifierOrCriteria', 'startAmount', 'endAmount'),
  ];
  const order = {
    types: {
      OrderComponents: [member('offerer', 'address'), member('offer', 'Item[]'), member('consideration', 'Gain[]')],
      Item: item,
      Gain: [...item, member('recipient', 'address')],
    },
    primaryType: 'OrderComponents',
    domain: { name: 'Market', chainId: 1, verifyingContract: stranger() },
    message: {
      offerer: from,
      offer: [{ itemType: 2, token: stranger(), identifierOrCriteria: 7, startAmount: 1, endAmount: 1 }],
      consideration: [
        {
          itemType: 0,
          token: `0x${'0'.repeat(40)}`,
          identifierOrCriteria: 0,
          startAmount: '500000000000000000',
          endAmount: '500000000000000000',
          recipient: from,
        },
      ],
    },
  };
  const control = controlWorld(worldUrl);
  const transfer = {
    ...permitOf(dollar, { from, to: stranger(), value: 12_500_000, validAfter: 0, validBefore: 4_102_444_800 }),
    types: {
      TransferWithAuthorization: [
        member('from', 'address'),
        member('to', 'address'),
        ...uints('value', 'validAfter', 'validBefore', 'nonce'),
      ],
    },
    primaryType: 'TransferWithAuthorization',
  };
  const gift = { ...order, message: { ...order.message, consideration: [] } };
  const anyItem = { ...order.message.offer[0], itemType: 4, identifierOrCriteria: 0 };
  const sale = { ...order, message: { ...order.message, offer: [anyItem] } };
  const swap = {
    types: {
      Order: [
        ...['sellToken', 'buyToken', 'receiver'].map((name) => member(name, 'address')),
        ...uints('sellAmount', 'buyAmount', 'validTo', 'feeAmount'),
      ],
    },
    primaryType: 'Order',
    domain: { name: 'Exchange', chainId: 1, verifyingContract: stranger() },
    message: {
      ...{ sellToken: dollar.address, buyToken: `0x${'ee'.repeat(20)}`, receiver: stranger() },
      ...{ sellAmount: 12_500_000, buyAmount: '500000000000000000', validTo: 4_102_444_800, feeAmount: 0 },
    },
  };
  try {
    // A compromised service would report that nothing is spent.
    await control.setScenario('signature-decoding', 'empty');
    for (const isAllowed of [true, false]) {
      Engine.context.PreferencesController.setUseTransactionSimulations(isAllowed);
      for (const [data, words] of [
        [order, /You offerCollectible #7.*You get once it is sold0.5 ETH/],
        [gift, /You offerCollectible #7.*You would get nothing for it/],
        [swap, /You offer12.5 PUSD.*Another address gets0.5 ETHTo0x.*You would get nothing for it/],
        [sale, /You offer1 × .*whichever they choose/],
        [transfer, /You send12.5 PUSD.*To0x.*untilJan 1, 2100, 12:00\sAM UTC.*Your signature is the payment/],
      ] as const) {
        const signing = sign(data);
        await see(Rows.SIMULATION_DETAILS, words);
        await reject(signing);
      }
    }
    const note = sign({ ...order, types: { OrderComponents: [member('offerer', 'address')] } });
    await see(Infos.SIGN_TYPED_DATA_V3V4, 'nobody has checked what this signature allows');
    await reject(note);
  } finally {
    await control.setScenario('signature-decoding', 'normal');
    Engine.context.PreferencesController.setUseTransactionSimulations(true);
  }

  const theft = sign(permitOf(dollar, { owner: from, spender: screenedAddresses.malicious, value: 1_500_000 }));
  await see(IDs.CONTAINER, /Known theft.*1.5 PUSD/);
  await expect.element(byId(Rows.APPROVAL).getByTestId('trust-signal-icon')).toBeVisible();
  await reject(theft);
});

it('shows all of a long list, and can be answered before the list is fully drawn', async () => {
  const { from, sign } = await openSigner();
  const listed = Array.from({ length: 50 }, (_, index) => ({
    token: `0x${String(index + 1).padStart(40, 'a')}`,
    amount: 3_000_000,
  }));
  const askFor = (permitted: object[]) =>
    sign({
      types: {
        PermitBatchTransferFrom: [member('permitted', 'TokenPermissions[]'), member('spender', 'address')],
        TokenPermissions: DETAILS,
      },
      primaryType: 'PermitBatchTransferFrom',
      domain: sharedDomain,
      message: { permitted, spender: from },
    });
  const long = askFor(listed);
  await expect
    .poll(() =>
      byId(Rows.APPROVAL)
        .query()
        ?.textContent?.match(/They may take/g),
    )
    .toHaveLength(listed.length);
  await reject(long);
  await reject(askFor([...listed, ...listed, ...listed]));
});

it('allows no signature until the amount is shown', async () => {
  const { from, sign, chain } = await openSigner();
  const control = controlWorld(worldUrl);
  await chain.getBlockNumber();
  await control.setChainScenario({ network: 'mainnet', scenario: 'silent' });
  try {
    const signing = sign(
      permitOf({ name: 'New', address: stranger() }, { owner: from, spender: stranger(), value: 5 }),
    );
    await expect.element(byId(Rows.APPROVAL)).toBeVisible();
    await new Promise((resolve) => setTimeout(resolve, 2_500));
    await expect.element(byId(IDs.CONFIRM_BUTTON)).toBeDisabled();
    await reject(signing);
  } finally {
    await control.setChainScenario({ network: 'mainnet', scenario: 'normal' });
  }
});

it('warns of signatures that would hand over the money on the exchange', async () => {
  const { from, sign } = await openSigner();
  const agent = { source: 'a', connectionId: `0x${'5a'.repeat(32)}` };
  const hidden = sign({
    types: { Agent: [member('source', 'string'), member('connectionId', 'bytes32')] },
    primaryType: 'Agent',
    domain: { name: 'Exchange', version: '1' },
    message: agent,
  });
  await see(IDs.CONTAINER, /an order that nobody can read/);
  await reject(hidden);

  const list = sign({
    types: { Root: [member('root', 'bytes32')] },
    primaryType: 'Root',
    domain: { name: 'Market', chainId: 1 },
    message: { root: agent.connectionId },
  });
  await see(IDs.CONTAINER, 'This can be an order that nobody can read');
  await reject(list);

  const primaryType = 'HyperliquidTransaction:ApproveAgent';
  const named = sign({
    types: { [primaryType]: [member('agentAddress', 'address'), member('agentName', 'string')] },
    primaryType,
    domain: { name: 'HyperliquidSignTransaction', version: '1', chainId: 1 },
    message: { agentAddress: stranger(), agentName: 'Harbor' },
  });
  await see(IDs.CONTAINER, /lets somebody trade for you/);
  await reject(named);

  const withdraw = (destination: string) =>
    sign({
      types: { 'HyperliquidTransaction:Withdraw': [member('destination', 'string'), member('amount', 'string')] },
      primaryType: 'HyperliquidTransaction:Withdraw',
      domain: { name: 'HyperliquidSignTransaction', version: '1', chainId: 1 },
      message: { destination, amount: '1000' },
    });
  const theft = withdraw(stranger());
  await see(IDs.CONTAINER, 'This can take the money out of your perps account');
  await reject(theft);
  const withdrawal = withdraw(from);
  await see(Rows.MESSAGE, 'amount1000');
  await expect.element(byId(IDs.CONTAINER)).not.toHaveTextContent('take the money out');
  await reject(withdrawal);
});

it.each([
  { primaryType: 'SafeTx', name: undefined },
  { primaryType: 'Batch', name: 'DepositWallet' },
])('warns of $primaryType, which a smart wallet accepts as a payment', async ({ primaryType, name }) => {
  const { sign } = await openSigner();
  const payment = sign({
    types: { [primaryType]: [member('data', 'bytes')] },
    primaryType,
    domain: { name, chainId: 1, verifyingContract: stranger() },
    message: { data: '0xa9059cbb' },
  });
  await see(IDs.CONTAINER, 'This can be a payment that nobody can read');
  await reject(payment);
});
