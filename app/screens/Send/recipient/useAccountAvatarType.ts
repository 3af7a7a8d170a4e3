import { useSelector } from 'react-redux';
import { selectAvatarAccountType } from '~/selectors/settings';

export const useAccountAvatarType = () => useSelector(selectAvatarAccountType);
