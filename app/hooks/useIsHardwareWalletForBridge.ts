import { useSelector } from 'react-redux';
import { selectSourceWalletAddress } from '~/selectors/bridge';
import { isHardwareAccount } from '~/util/address';

/** Whether the account that sells on the swap screens is a hardware account. */
export function useIsHardwareWalletForBridge(): boolean {
  const address = useSelector(selectSourceWalletAddress);
  return address !== undefined && isHardwareAccount(address);
}
