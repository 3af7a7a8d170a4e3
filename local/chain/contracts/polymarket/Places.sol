// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// Where the venue's contracts lie. None has a constructor that would have to be told.
library Places {
    Token internal constant USDCE = Token(0x2791Bca1f2de4661ED88A30C99A7a9449Aa84174);
    Token internal constant PUSD = Token(0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB);
    address internal constant OUTCOME_TOKENS = 0x4D97DCd97eC945f40cF65F87097ACe5EA0476045;
    address internal constant NEG_RISK_ADAPTER = 0xd91E80cF2E7be2e162c6513ceD06f1dD0dA35296;
    address internal constant NEG_RISK_EXCHANGE = 0xe2222d279d744050d28e00520010520000310F59;
    address internal constant SAFE_FACTORY = 0xaacFeEa03eb1561C4e67d661e40682Bd20E3541b;
}

/// The one account that matches orders, resolves markets and registers old wallets.
abstract contract Kept {
    address public keeper;

    modifier onlyKeeper() {
        require(msg.sender == keeper, "not the keeper");
        _;
    }

    function appoint(address keeper_) external {
        require(keeper == address(0), "appointed already");
        keeper = keeper_;
    }
}

abstract contract TakesOutcomeTokens {
    function onERC1155Received(address, address, uint256, uint256, bytes calldata) external pure returns (bytes4) {
        return this.onERC1155Received.selector;
    }

    function onERC1155BatchReceived(
        address,
        address,
        uint256[] calldata,
        uint256[] calldata,
        bytes calldata
    ) external pure returns (bytes4) {
        return this.onERC1155BatchReceived.selector;
    }

    function supportsInterface(bytes4 id) external pure virtual returns (bool) {
        return id == 0x01ffc9a7 || id == 0x4e2312e0;
    }
}
