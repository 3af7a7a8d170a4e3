import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setSlippage } from '~/actions/bridge';
import { selectIsSlippageUserOverride, selectSlippage } from '~/selectors/bridge';

/** Sets the initial slippage, unless one is already set or the user has chosen one. */
export function useInitialSlippage(initialSlippage: number | undefined, enabled: boolean): void {
  const dispatch = useDispatch();
  const slippage = useSelector(selectSlippage);
  const isUserOverride = useSelector(selectIsSlippageUserOverride);
  const isMissing = !slippage && !isUserOverride;
  useEffect(() => {
    if (initialSlippage !== undefined && enabled && isMissing) dispatch(setSlippage(String(initialSlippage)));
  }, [dispatch, initialSlippage, enabled, isMissing]);
}
