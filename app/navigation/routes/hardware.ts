import type { AreaRoutes } from './AreaRoutes';

const names = {
  HW: {
    CONNECT_LEDGER: 'HwConnectLedger',
    CONNECT_QR_DEVICE: 'HwConnectQrDevice',
    LEDGER_CONNECT: 'HwLedgerConnect',
    SELECT_DEVICE: 'HwSelectDevice',
  },
} as const;

const literals = ['ConnectHardwareWalletFlow', 'ConnectQRHardware'] as const;

export const hardwareRouteNames: AreaRoutes<typeof names, unknown, typeof literals> = { names, literals };
