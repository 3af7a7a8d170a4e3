export { NoticeAction, NoticeScreen } from './NoticeScreen';
export { SwitchedOffScreen } from './SwitchedOffScreen';
