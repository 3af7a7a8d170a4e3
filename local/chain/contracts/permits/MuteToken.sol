// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// Does not tell its decimals, so nobody can write its amounts.
contract MuteToken is Token {
    constructor(string memory name_, string memory symbol_, uint8 decimals_) Token(name_, symbol_, decimals_) {}

    function decimals() public pure override returns (uint8) {
        revert("MuteToken: no decimals");
    }
}
