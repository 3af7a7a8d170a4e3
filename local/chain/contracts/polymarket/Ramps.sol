// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Places.sol";

contract OnRamp {
    function wrap(address asset, address recipient, uint256 amount) external {
        require(asset == address(Places.USDCE), "OnRamp: unknown asset");
        Places.USDCE.transferFrom(msg.sender, address(this), amount);
        Places.PUSD.mint(recipient, amount);
    }
}

contract OffRamp {
    function unwrap(address asset, address recipient, uint256 amount) external {
        require(asset == address(Places.USDCE), "OffRamp: unknown asset");
        Places.PUSD.transferFrom(msg.sender, address(this), amount);
        Places.USDCE.mint(recipient, amount);
    }
}
