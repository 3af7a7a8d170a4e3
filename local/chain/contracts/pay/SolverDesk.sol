// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../swaps/Money.sol";

/// Takes what pays for an order, on the chain where the payer has it.
contract SolverDesk {
    event Deposited(bytes32 indexed order, address indexed depositor, address token, uint256 amount);

    function deposit(bytes32 order, address token, uint256 amount) external payable {
        require(msg.value == (token == address(0) ? amount : 0), "SolverDesk: the coins do not fit");
        Money.take(token, amount);
        emit Deposited(order, msg.sender, token, amount);
    }
}
