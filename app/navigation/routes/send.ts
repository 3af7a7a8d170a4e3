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

/** The recognised content of a QR code. Empty if the text is unknown. */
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
    /**
     * Called if the camera does not start. The scanner shows the error itself, and stays open so that the user can
     * paste a text.
     */
    onScanError?: (message: string) => void;
    /** Checks each code first. If a code is not accepted, the scanner stays open and shows the hint. */
    check?: (content: string) => { hint: string; isAccepted: boolean; delayMs: number };
  };
};

export const sendRouteNames: AreaRoutes<typeof names, Params> = { names };
