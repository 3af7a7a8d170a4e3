// Applies the shared Metro configuration of the repository to this folder.
module.exports = require('../../metro.config.cjs').forProject(__dirname);
