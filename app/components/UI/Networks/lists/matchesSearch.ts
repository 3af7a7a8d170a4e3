/** Whether a network's name contains the searched text, ignoring case. */
export const matchesSearch = (name: string, search: string) => name.toLowerCase().includes(search.trim().toLowerCase());
