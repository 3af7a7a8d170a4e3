// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// A part of an amount that goes elsewhere.
struct Cut {
    address to;
    uint256 amount;
}

/// Takes and gives tokens, also those that answer with nothing. The zero address stands for the chain's coin.
library Money {
    function take(address token, uint256 amount) internal {
        if (token == address(0)) require(msg.value >= amount, "Money: not enough coins came along");
        else demand(token, abi.encodeCall(Token.transferFrom, (msg.sender, address(this), amount)));
    }

    function give(address token, address to, uint256 amount) internal {
        if (amount == 0) return;
        if (token == address(0)) {
            (bool isPaid, ) = to.call{value: amount}("");
            require(isPaid, "Money: the coins were refused");
        } else {
            demand(token, abi.encodeCall(Token.transfer, (to, amount)));
        }
    }

    function giveAll(address token, Cut[] calldata cuts) internal {
        for (uint256 index = 0; index < cuts.length; index++) give(token, cuts[index].to, cuts[index].amount);
    }

    function sum(Cut[] calldata cuts) internal pure returns (uint256 total) {
        for (uint256 index = 0; index < cuts.length; index++) total += cuts[index].amount;
    }

    function allow(address token, address spender, uint256 amount) internal {
        demand(token, abi.encodeCall(Token.approve, (spender, amount)));
    }

    function demand(address token, bytes memory call) private {
        (bool isDone, bytes memory answer) = token.call(call);
        require(isDone && (answer.length == 0 || abi.decode(answer, (bool))), "Money: the token refuses");
    }
}
