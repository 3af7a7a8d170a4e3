// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

/// Tells what a whole share is worth. It rises once a day, and by what the world adds.
contract MoneyAccountant {
    /// What a share earns in a year: 4 %.
    uint256 private constant YEARLY_MILLIONTHS = 40_000;

    address public immutable base;
    uint256 private immutable startedAt = block.timestamp;
    uint256 private level = 1_034_117;

    constructor(address base_) {
        base = base_;
    }

    function getRate() public view returns (uint256) {
        uint256 daysPassed = (block.timestamp - startedAt) / 1 days;
        return level + (level * YEARLY_MILLIONTHS * daysPassed) / 365 / 1_000_000;
    }

    /// By millionths, up or down.
    function change(int256 millionths) external {
        level = uint256((int256(level) * (1_000_000 + millionths)) / 1_000_000);
    }
}
