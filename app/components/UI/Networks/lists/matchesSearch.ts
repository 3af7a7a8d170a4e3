/** Whether a network's name holds the searched text, in whatever case. */
export const matchesSearch = (name: string, search: string) => name.toLowerCase().includes(search.trim().toLowerCase());
