export { NoticeAction, NoticeScreen } from './NoticeScreen';
