// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Money.sol";

/// One end of a bridge: it takes deposits for other chains, and pays out what was deposited there.
contract Bridge {
    /// By the id of a deposit on any chain.
    mapping(bytes32 => bool) public isSettled;

    event Deposited(bytes32 indexed quote, address indexed depositor, address token, uint256 amount);
    event Settled(bytes32 indexed deposit, address indexed recipient, address token, uint256 amount);

    /// The cuts are taken on top of the amount, and so is the carrier's pay in coins.
    function deposit(
        bytes32 quote,
        address token,
        uint256 amount,
        Cut[] calldata cuts,
        uint256 carriage,
        address carrier
    ) external payable {
        uint256 total = amount + Money.sum(cuts);
        require(msg.value == carriage + (token == address(0) ? total : 0), "Bridge: the coins do not fit");
        Money.take(token, total);
        Money.giveAll(token, cuts);
        Money.give(address(0), carrier, carriage);
        emit Deposited(quote, msg.sender, token, amount);
    }

    /// Pays a deposit out, or back, once. Tokens are minted for it, coins come along.
    function settle(bytes32 id, address token, address recipient, uint256 amount) external payable {
        require(!isSettled[id], "Bridge: settled before");
        isSettled[id] = true;
        if (token == address(0)) require(msg.value == amount, "Bridge: the coins do not fit");
        else Token(token).mint(address(this), amount);
        Money.give(token, recipient, amount);
        emit Settled(id, recipient, token, amount);
    }
}
