// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Router.sol";

/// Collects what owners have allowed for their orders. Solvers may run any call from the settlement contract, so that
/// one must not have an allowance itself.
contract Till {
    address private constant SETTLEMENT = 0x5a5A5A5a5a5A5A5A5A5A5A5a5a5A5A5a5a5A0003;

    function collect(Token token, address owner, uint256 amount) external returns (bool) {
        require(msg.sender == SETTLEMENT, "Till: not the settlement");
        return token.transferFrom(owner, SETTLEMENT, amount);
    }
}
