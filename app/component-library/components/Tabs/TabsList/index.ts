export { swipeStep } from './swipeStep';
export { TabsList, type TabsListProps, type TabsListRef, TabView } from './TabsList';
