// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";
import "./MoneyAccountant.sol";
import "./MoneyVault.sol";

/// Sells shares of the vault and takes them back.
contract MoneyTeller {
    MoneyVault public immutable vault;
    MoneyAccountant public immutable accountant;

    constructor(MoneyVault vault_, MoneyAccountant accountant_) {
        vault = vault_;
        accountant = accountant_;
    }

    function deposit(Token asset, uint256 amount, uint256 minimumMint) external payable returns (uint256 shares) {
        require(address(asset) == accountant.base(), "AssetNotSupported");
        require(amount > 0 && msg.value == 0, "ZeroAssets");
        shares = (amount * 1e6) / accountant.getRate();
        require(shares >= minimumMint, "MinimumMintNotMet");
        vault.enter(msg.sender, asset, amount, msg.sender, shares);
    }

    /// For the card's issuer, which pays cashback in shares.
    function mint(address to, uint256 shares) external {
        vault.mint(to, shares);
    }

    function withdraw(Token asset, uint256 shares, uint256 minimumAssets, address to) external returns (uint256 assets) {
        require(address(asset) == accountant.base(), "AssetNotSupported");
        require(shares > 0, "ZeroShares");
        assets = (shares * accountant.getRate()) / 1e6;
        require(assets >= minimumAssets, "MinimumAssetsNotMet");
        vault.exit(to, asset, assets, msg.sender, shares);
    }
}
