import type { AreaRoutes } from './AreaRoutes';

const names = {
  QR_TAB_SWITCHER: 'QrTabSwitcher',
  SEND: {
    DEFAULT: 'SendDefault',
    ASSET: 'SendAsset',
    AMOUNT: 'SendAmount',
    RECIPIENT: 'SendRecipient',
  },
  SEND_FLOW: {
    SEND_TO: 'SendFlowSendTo',
  },
} as const;

/** What the scanner has recognised in a code. Empty for a text that means nothing to it. */
export type ScannedData = {
  seed?: string;
  private_key?: string;
  target_address?: string;
  /** The network that a payment link names, in hex. */
  chain_id?: `0x${string}`;
  walletConnectURI?: string;
  action?: 'send-eth';
};

type Params = {
  [names.QR_TAB_SWITCHER]: {
    initialScreen?: number;
    disableTabber?: boolean;
    origin?: string;
    /** Called once, after the scanner has closed. */
    onScanSuccess?: (data: ScannedData, content: string) => void;
    /** The camera did not start. The scanner says so itself, and stays open for a pasted text. */
    onScanError?: (message: string) => void;
    /** Looks at each code first. One that is not accepted leaves the scanner open, with the hint. */
    check?: (content: string) => { hint: string; isAccepted: boolean; delayMs: number };
  };
};

export const sendRouteNames: AreaRoutes<typeof names, Params> = { names };
