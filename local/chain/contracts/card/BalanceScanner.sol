// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// Reads many tokens at once: balances, and what spenders may take.
contract BalanceScanner {
    struct Allowance {
        bool success;
        uint256 allowance;
    }

    struct Balance {
        bool success;
        bytes data;
    }

    function spendersAllowancesForTokens(
        address owner,
        address[] calldata tokens,
        address[][] calldata spenders
    ) external view returns (Allowance[][] memory found) {
        found = new Allowance[][](tokens.length);
        for (uint256 i = 0; i < tokens.length; i++) {
            found[i] = new Allowance[](spenders[i].length);
            for (uint256 j = 0; j < spenders[i].length; j++) {
                (bool success, bytes memory data) = tokens[i].staticcall(
                    abi.encodeCall(Token(tokens[i]).allowance, (owner, spenders[i][j]))
                );
                bool isRead = success && data.length == 32;
                found[i][j] = Allowance(isRead, isRead ? abi.decode(data, (uint256)) : 0);
            }
        }
    }

    function tokensBalance(address owner, address[] calldata tokens) external view returns (Balance[] memory found) {
        found = new Balance[](tokens.length);
        for (uint256 i = 0; i < tokens.length; i++) {
            (found[i].success, found[i].data) = tokens[i].staticcall(
                abi.encodeCall(Token(tokens[i]).balanceOf, (owner))
            );
        }
    }
}
