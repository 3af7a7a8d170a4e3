// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Token.sol";

/// Approves as USDT does on Ethereum: it returns nothing, and an allowance must go back to zero before it can change.
contract StrictApprovalToken is Token {
    constructor(string memory name_, string memory symbol_, uint8 decimals_) Token(name_, symbol_, decimals_) {}

    function approve(address spender, uint256 value) public override returns (bool) {
        require(value == 0 || allowance[msg.sender][spender] == 0);
        super.approve(spender, value);
        assembly {
            return(0, 0)
        }
    }
}
