// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Router.sol";
import "./Till.sol";

/// Fills orders that their owners have only signed, each once and before its end.
contract Settlement {
    struct Order {
        address sellToken;
        address buyToken;
        address receiver;
        uint256 sellAmount;
        uint256 buyAmount;
        uint32 validTo;
        bytes32 appData;
        uint256 feeAmount;
        string kind;
        bool partiallyFillable;
    }

    Till private constant TILL = Till(0x5a5A5A5a5a5A5A5A5A5A5A5A5a5A5A5A5a5a0004);
    bytes32 private constant DOMAIN =
        keccak256("EIP712Domain(string name,string version,uint256 chainId,address verifyingContract)");
    bytes32 private constant ORDER =
        keccak256(
            "Order(address sellToken,address buyToken,address receiver,uint256 sellAmount,uint256 buyAmount,uint32 validTo,bytes32 appData,uint256 feeAmount,string kind,bool partiallyFillable)"
        );

    mapping(bytes32 => bool) public isFilled;

    event Filled(bytes32 indexed order, address indexed owner, uint256 bought);

    function digest(Order calldata order) public view returns (bytes32) {
        bytes32 domain = keccak256(
            abi.encode(DOMAIN, keccak256("Local Settlement"), keccak256("1"), block.chainid, address(this))
        );
        bytes memory fields = bytes.concat(
            abi.encode(ORDER, order.sellToken, order.buyToken, order.receiver, order.sellAmount, order.buyAmount),
            abi.encode(order.validTo, order.appData, order.feeAmount),
            abi.encode(keccak256(bytes(order.kind)), order.partiallyFillable)
        );
        return keccak256(abi.encodePacked("\x19\x01", domain, keccak256(fields)));
    }

    /// The solver chooses the way over the pools; the owner's terms hold for it.
    function fill(Order calldata order, bytes calldata signature, Router router, Router.Trade calldata route) external {
        bytes32 id = digest(order);
        require(!isFilled[id], "Settlement: filled before");
        require(block.timestamp <= order.validTo, "Settlement: too late");
        require(order.feeAmount == 0, "Settlement: fees are part of the sold amount");
        require(
            route.path[0] == order.sellToken &&
                route.path[route.path.length - 1] == order.buyToken &&
                route.recipient == order.receiver &&
                route.minimum >= order.buyAmount,
            "Settlement: not what was ordered"
        );
        isFilled[id] = true;
        address owner = ecrecover(id, uint8(signature[64]), bytes32(signature[0:32]), bytes32(signature[32:64]));
        require(owner != address(0), "Settlement: not signed");

        uint256 kept = Token(order.sellToken).balanceOf(address(this));
        require(TILL.collect(Token(order.sellToken), owner, order.sellAmount), "Settlement: not paid");
        Money.allow(order.sellToken, address(router), order.sellAmount);
        uint256 bought = router.trade(route);
        require(Token(order.sellToken).balanceOf(address(this)) == kept, "Settlement: not all was sold");
        emit Filled(id, owner, bought);
    }
}
