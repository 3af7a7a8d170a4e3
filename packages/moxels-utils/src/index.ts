export { AssertionError, assert } from './assert';
export { HandlerType } from './HandlerType';
