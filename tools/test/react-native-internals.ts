// Libraries import inner files of React Native that the browser form does not have and never calls.
const internals = {};

export default internals;
