export { TabSwipe } from './TabSwipe';
export { TabsList, type TabsListProps, type TabsListRef, TabView } from './TabsList';
