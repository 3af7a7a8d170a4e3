// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "../Token.sol";

/// Sells VORN from its own reserve for a token of payment. Anybody may set its terms, as a test does.
contract VornExchange {
    Token public paymentToken;
    Token public vornToken;
    address public treasury;
    /// Raw units of payment for one whole VORN.
    uint256 public price;
    uint256 public feeBps;
    bool public tradingPaused;

    event Bought(address indexed buyer, address indexed recipient, uint256 paymentAmount, uint256 vornAmount);

    constructor(Token paymentToken_, Token vornToken_, address treasury_, uint256 price_, uint256 feeBps_) {
        paymentToken = paymentToken_;
        vornToken = vornToken_;
        treasury = treasury_;
        price = price_;
        feeBps = feeBps_;
    }

    function setPrice(uint256 price_) external {
        price = price_;
    }

    function setTradingPaused(bool isPaused) external {
        tradingPaused = isPaused;
    }

    function grossVornFor(uint256 paymentAmount) public view returns (uint256) {
        return paymentAmount * 10 ** vornToken.decimals() / price;
    }

    function feeVornFor(uint256 paymentAmount) public view returns (uint256) {
        return grossVornFor(paymentAmount) * feeBps / 10000;
    }

    function buyVORN(uint256 paymentAmount, uint256 minimumVorn, address recipient, uint256 deadline) external {
        require(!tradingPaused, "VornExchange: trading is paused");
        require(block.timestamp <= deadline, "VornExchange: the deadline has passed");
        uint256 vornAmount = grossVornFor(paymentAmount) - feeVornFor(paymentAmount);
        require(vornAmount > 0 && vornAmount >= minimumVorn, "VornExchange: less than the minimum");
        require(paymentToken.transferFrom(msg.sender, treasury, paymentAmount), "VornExchange: not paid");
        require(vornToken.transfer(recipient, vornAmount), "VornExchange: not delivered");
        emit Bought(msg.sender, recipient, paymentAmount, vornAmount);
    }
}
