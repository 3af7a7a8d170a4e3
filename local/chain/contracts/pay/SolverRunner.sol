// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../swaps/Money.sol";

struct Call {
    address to;
    uint256 value;
    bytes data;
}

/// Gives what was ordered, once. Between two orders it holds nothing.
contract SolverRunner {
    mapping(bytes32 => bool) public isFilled;

    event Filled(bytes32 indexed order, address indexed recipient, address token, uint256 amount);

    receive() external payable {}

    /// The calls come first, with the money in this contract's hands, and the recipient gets what they leave. If one of
    /// them fails, nothing has happened.
    function fill(bytes32 order, address token, uint256 amount, address recipient, Call[] calldata calls) external payable {
        require(!isFilled[order], "SolverRunner: filled before");
        isFilled[order] = true;
        // Tokens are minted for it, coins come along.
        if (token == address(0)) require(msg.value == amount, "SolverRunner: the coins do not fit");
        else Token(token).mint(address(this), amount);
        for (uint256 index = 0; index < calls.length; index++) {
            (bool isDone, bytes memory answer) = calls[index].to.call{value: calls[index].value}(calls[index].data);
            if (!isDone) assembly ("memory-safe") { revert(add(answer, 32), mload(answer)) }
        }
        uint256 rest = token == address(0) ? address(this).balance : Token(token).balanceOf(address(this));
        Money.give(token, recipient, rest);
        emit Filled(order, recipient, token, rest);
    }
}
