/** The parameters between the first "?" of a link's rest and a second one. */
export const readQuery = (path = '') => new URLSearchParams(path.split('?', 2)[1]);
