import { useSelector } from 'react-redux';
import { selectSourceWalletAddress } from '~/selectors/bridge';
import { isHardwareAccount } from '~/util/address';

/** Whether a device has to sign what is sold on the swap screens. */
export function useIsHardwareWalletForBridge(): boolean {
  const address = useSelector(selectSourceWalletAddress);
  return address !== undefined && isHardwareAccount(address);
}
