// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Money.sol";

/// One end of a bridge: it takes deposits for other chains, and pays out what was deposited there.
contract Bridge {
    /// By the id of a deposit on any chain.
    mapping(bytes32 => bool) public isSettled;

    event Deposited(bytes32 indexed quote, address indexed depositor, address token, uint256 amount);
    event Settled(bytes32 indexed deposit, address indexed recipient, address token, uint256 amount);

    /// `fee` goes to the collector and `carriage`, in coins, to the carrier, both on top of the amount.
    function deposit(
        bytes32 quote,
        address token,
        uint256 amount,
        uint256 fee,
        address collector,
        uint256 carriage,
        address carrier
    ) external payable {
        Money.take(token, amount + fee);
        Money.give(token, collector, fee);
        Money.give(address(0), carrier, carriage);
        require(msg.value == carriage + (token == address(0) ? amount + fee : 0), "Bridge: the coins do not fit");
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
