// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// The savings vault: it holds the money, and is the token of its shares. Only its Teller moves them in and out.
contract MoneyVault is Token("Vault kUSD", "vkUSD", 6) {
    address private immutable teller;

    constructor(address teller_) {
        teller = teller_;
    }

    modifier onlyTeller() {
        require(msg.sender == teller, "UNAUTHORIZED");
        _;
    }

    function mint(address to, uint256 shares) public override onlyTeller {
        super.mint(to, shares);
    }

    function enter(address from, Token asset, uint256 amount, address to, uint256 shares) external onlyTeller {
        require(asset.transferFrom(from, address(this), amount), "TRANSFER_FROM_FAILED");
        super.mint(to, shares);
    }

    function exit(address to, Token asset, uint256 amount, address from, uint256 shares) external onlyTeller {
        require(balances[from] >= shares, "Token: balance too small");
        balances[from] -= shares;
        totalSupply -= shares;
        emit Transfer(from, address(0), shares);
        require(asset.transfer(to, amount), "TRANSFER_FAILED");
    }
}
