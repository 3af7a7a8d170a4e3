import { type Hex, isSameAddress, isValidHexAddress } from '@nembra/primitives';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import { ARBITRUM_MAINNET_CHAIN_ID, ARBITRUM_TESTNET_CHAIN_ID } from '../constants/hyperLiquidConfig';
import { perpsError } from '../utils/errors';
import { formatAccountToCaipAccountId } from '../utils/rewards';
import type { PerpsWalletAdapter } from './HyperLiquidClientService';

type TypedData = Parameters<PerpsWalletAdapter['signTypedData']>[0];

/** What the exchange needs from the wallet. The controller implements it with the accounts and the keyring. */
export type PerpsWallet = {
  /** The selected account that can trade, if there is one. */
  getSelectedAccount(): { address: string; isHardware?: boolean } | undefined;
  isUnlocked(): boolean;
  signTypedData(address: Hex, typedData: TypedData): Promise<Hex>;
};

/** Selects the trading account and creates its signers. */
export class HyperLiquidWalletService {
  readonly #wallet: PerpsWallet;
  #isTestnet: boolean;
  #epoch = 0;
  #isRetired = false;

  constructor(wallet: PerpsWallet, { isTestnet = false }: { isTestnet?: boolean } = {}) {
    this.#wallet = wallet;
    this.#isTestnet = isTestnet;
  }

  async getCurrentAccountId(): Promise<string> {
    const chainId = this.#isTestnet ? ARBITRUM_TESTNET_CHAIN_ID : ARBITRUM_MAINNET_CHAIN_ID;
    const accountId = formatAccountToCaipAccountId(this.#getSelected().address, chainId);
    if (!accountId) throw perpsError(PERPS_ERROR_CODES.NO_ACCOUNT_SELECTED);
    return accountId;
  }

  async getUserAddressWithDefault(accountId?: string): Promise<Hex> {
    return this.getUserAddress(accountId);
  }

  /** The address of an account id or of the selected account, in lower case. */
  getUserAddress(accountId?: string): Hex {
    const address = accountId === undefined ? this.#getSelected().address : accountId.split(':').at(-1);
    if (!address || !isValidHexAddress(address)) throw perpsError(PERPS_ERROR_CODES.NO_ACCOUNT_SELECTED);
    return address.toLowerCase() as Hex;
  }

  isSelectedHardwareWallet(): boolean {
    return this.#wallet.getSelectedAccount()?.isHardware ?? false;
  }

  /** Whether the address is selected and the wallet unlocked. */
  canSignFor(address: Hex): boolean {
    const selected = this.#wallet.getSelectedAccount()?.address;
    return this.#wallet.isUnlocked() && selected !== undefined && isSameAddress(selected, address);
  }

  setTestnetMode(isTestnet: boolean): void {
    this.#isTestnet = isTestnet;
    this.revokeAdapters();
  }

  /** Operations that have begun sign nothing more, except to reverse what they did. */
  revokeAdapters(): void {
    this.#epoch++;
  }

  /** Ends the service for good: later calls must neither sign nor connect again. */
  retire(): void {
    this.#isRetired = true;
    this.revokeAdapters();
  }

  /** Signs for the account and network selected now, until either is switched. */
  createWalletAdapter(): PerpsWalletAdapter {
    if (this.#isRetired) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
    const address = this.#getSelected().address.toLowerCase() as Hex;
    const epoch = this.#epoch;
    return this.#createAdapter(address, () => {
      const selected = this.#wallet.getSelectedAccount()?.address;
      return epoch === this.#epoch && selected !== undefined && isSameAddress(selected, address);
    });
  }

  /** Reverses an operation's earlier steps for its account, whichever account is selected by then. */
  createRollbackAdapter(address: Hex): PerpsWalletAdapter {
    return this.#createAdapter(address, () => true);
  }

  #createAdapter(address: Hex, isAllowed: () => boolean): PerpsWalletAdapter {
    const checkAllowed = () => {
      if (isAllowed()) return;
      const { ACCOUNT_CHANGED, CLIENT_NOT_INITIALIZED } = PERPS_ERROR_CODES;
      throw perpsError(this.#isRetired && this.canSignFor(address) ? CLIENT_NOT_INITIALIZED : ACCOUNT_CHANGED);
    };
    return {
      address,
      signTypedData: async (typedData) => {
        if (!this.#wallet.isUnlocked()) throw perpsError(PERPS_ERROR_CODES.KEYRING_LOCKED);
        checkAllowed();
        const signature = await this.#wallet.signTypedData(address, typedData);
        // A hardware wallet's prompt can stay open for long, so the selection is checked again.
        checkAllowed();
        return signature;
      },
    };
  }

  #getSelected(): { address: string } {
    const selected = this.#wallet.getSelectedAccount();
    if (!selected) throw perpsError(PERPS_ERROR_CODES.NO_ACCOUNT_SELECTED);
    return selected;
  }
}
