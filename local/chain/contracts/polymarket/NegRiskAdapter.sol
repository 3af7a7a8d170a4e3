// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./OutcomeTokens.sol";

/// Redeems shares in markets of which several make up one event. It is itself the token that stands behind them.
contract NegRiskAdapter is Token("Wrapped Collateral", "WCOL", 6), TakesOutcomeTokens {
    event PayoutRedemption(address indexed redeemer, bytes32 indexed conditionId, uint256[] amounts, uint256 payout);

    /// The amounts are shares in "Yes" and in "No".
    function redeemPositions(bytes32 conditionId, uint256[] calldata amounts) external {
        OutcomeTokens tokens = OutcomeTokens(Places.OUTCOME_TOKENS);
        uint256[] memory sets = new uint256[](2);
        uint256[] memory ids = new uint256[](2);
        for (uint256 i = 0; i < 2; i++) {
            sets[i] = i + 1;
            ids[i] = tokens.getPositionId(address(this), conditionId, sets[i]);
        }
        tokens.safeBatchTransferFrom(msg.sender, address(this), ids, amounts, "");
        uint256 before = balanceOf(address(this));
        tokens.redeemPositions(this, bytes32(0), conditionId, sets);
        uint256 payout = balanceOf(address(this)) - before;
        Places.USDCE.mint(address(this), payout);
        Places.USDCE.transfer(msg.sender, payout);
        emit PayoutRedemption(msg.sender, conditionId, amounts, payout);
    }
}
