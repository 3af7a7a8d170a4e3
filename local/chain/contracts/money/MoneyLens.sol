// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";
import "./MoneyAccountant.sol";

/// Answers questions about the vault.
contract MoneyLens {
    function balanceOfInAssets(address account, Token vault, MoneyAccountant accountant) external view returns (uint256) {
        return (vault.balanceOf(account) * accountant.getRate()) / 1e6;
    }

    function previewDeposit(
        Token asset,
        uint256 amount,
        Token,
        MoneyAccountant accountant
    ) external view returns (uint256 shares) {
        require(address(asset) == accountant.base(), "AssetNotSupported");
        return (amount * 1e6) / accountant.getRate();
    }
}
