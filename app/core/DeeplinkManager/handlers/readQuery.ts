/** The parameters between the first and the second "?" of a link's path. */
export const readQuery = (path = '') => new URLSearchParams(path.split('?', 2)[1]);
