// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "solady/src/tokens/ERC1155.sol";
import "./Places.sol";

/// Shares in the outcomes of conditions. Each is worth one unit of its collateral if its outcome comes true.
contract OutcomeTokens is ERC1155, Kept {
    mapping(bytes32 => uint256) public payoutDenominator;
    mapping(bytes32 => mapping(uint256 => uint256)) public payoutNumerators;

    event ConditionResolution(bytes32 indexed conditionId, uint256[] payoutNumerators);
    event PayoutRedemption(
        address indexed redeemer,
        address indexed collateralToken,
        bytes32 indexed parentCollectionId,
        bytes32 conditionId,
        uint256[] indexSets,
        uint256 payout
    );

    function uri(uint256) public pure override returns (string memory) {
        return "";
    }

    function getPositionId(address collateral, bytes32 conditionId, uint256 indexSet) public pure returns (uint256) {
        return uint256(keccak256(abi.encodePacked(collateral, conditionId, indexSet)));
    }

    function reportPayouts(bytes32 conditionId, uint256[] calldata payouts) external onlyKeeper {
        require(payoutDenominator[conditionId] == 0, "payout denominator already set");
        for (uint256 i = 0; i < payouts.length; i++) {
            payoutNumerators[conditionId][i] = payouts[i];
            payoutDenominator[conditionId] += payouts[i];
        }
        emit ConditionResolution(conditionId, payouts);
    }

    /// Takes collateral and gives as many shares in both outcomes.
    function splitPosition(
        Token collateral,
        bytes32,
        bytes32 conditionId,
        uint256[] calldata partition,
        uint256 amount
    ) external {
        require(partition.length == 2 && partition[0] + partition[1] == 3, "got invalid index set");
        require(collateral.transferFrom(msg.sender, address(this), amount), "could not receive collateral tokens");
        for (uint256 i = 0; i < 2; i++) {
            _mint(msg.sender, getPositionId(address(collateral), conditionId, partition[i]), amount, "");
        }
    }

    /// Whoever names another collateral than that of the shares keeps them, and gets nothing.
    function redeemPositions(
        Token collateral,
        bytes32 parentCollectionId,
        bytes32 conditionId,
        uint256[] calldata indexSets
    ) external {
        uint256 denominator = payoutDenominator[conditionId];
        require(denominator > 0, "result for condition not received yet");
        uint256 payout = 0;
        for (uint256 i = 0; i < indexSets.length; i++) {
            require(indexSets[i] == 1 || indexSets[i] == 2, "got invalid index set");
            uint256 id = getPositionId(address(collateral), conditionId, indexSets[i]);
            uint256 shares = balanceOf(msg.sender, id);
            if (shares == 0) continue;
            payout += (shares * payoutNumerators[conditionId][indexSets[i] - 1]) / denominator;
            _burn(msg.sender, id, shares);
        }
        if (payout > 0) {
            require(collateral.transfer(msg.sender, payout), "could not transfer payout to message sender");
        }
        emit PayoutRedemption(msg.sender, address(collateral), parentCollectionId, conditionId, indexSets, payout);
    }
}
