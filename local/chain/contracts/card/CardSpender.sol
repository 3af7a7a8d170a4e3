// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// Takes what a cardholder has spent, as far as the cardholder has allowed it. Only the issuer can ask for it.
contract CardSpender {
    address public immutable issuer;

    constructor(address issuer_) {
        issuer = issuer_;
    }

    function collect(address token, address holder, uint256 value) external {
        require(msg.sender == issuer, "CardSpender: not the issuer");
        require(Token(token).transferFrom(holder, issuer, value), "CardSpender: not paid");
    }
}
