// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./OutcomeTokens.sol";

interface IWallet {
    function isOwner(address owner) external view returns (bool);

    function isValidSignature(bytes32 hash, bytes calldata signature) external view returns (bytes4);
}

/// Settles signed orders against a market maker whose money and shares are made as they are needed. The same code lies
/// at two places; what it does at the second is for markets with a negative risk.
contract Exchange is Kept, TakesOutcomeTokens {
    struct Order {
        uint256 salt;
        address maker;
        address signer;
        uint256 tokenId;
        uint256 makerAmount;
        uint256 takerAmount;
        uint8 side;
        uint8 signatureType;
        uint256 timestamp;
        bytes32 metadata;
        bytes32 builder;
    }

    bytes32 private constant ORDER =
        keccak256(
            "Order(uint256 salt,address maker,address signer,uint256 tokenId,uint256 makerAmount,uint256 takerAmount,uint8 side,uint8 signatureType,uint256 timestamp,bytes32 metadata,bytes32 builder)"
        );
    bytes32 private constant DOMAIN =
        keccak256("EIP712Domain(string name,string version,uint256 chainId,address verifyingContract)");

    mapping(bytes32 => bool) public isSettled;

    event OrderFilled(
        bytes32 indexed orderHash,
        address indexed maker,
        uint8 side,
        uint256 tokenId,
        uint256 making,
        uint256 taking,
        uint256 fee
    );

    function hashOrder(Order calldata order) public view returns (bytes32) {
        bytes32 domain = keccak256(
            abi.encode(DOMAIN, keccak256("Polymarket CTF Exchange"), keccak256("2"), block.chainid, address(this))
        );
        return keccak256(abi.encodePacked("\x19\x01", domain, keccak256(abi.encode(ORDER, order))));
    }

    function isSignatureValid(Order calldata order, bytes calldata signature) public view returns (bool) {
        bytes32 hash = hashOrder(order);
        if (order.signatureType == 3) {
            if (order.signer != order.maker || order.maker.code.length == 0) return false;
            return IWallet(order.maker).isValidSignature(hash, signature) == IWallet.isValidSignature.selector;
        }
        if (signature.length != 65 || order.signer == address(0)) return false;
        address signer = ecrecover(hash, uint8(signature[64]), bytes32(signature[0:32]), bytes32(signature[32:64]));
        if (signer != order.signer) return false;
        if (order.signatureType == 0) return order.maker == signer;
        return order.signatureType == 2 && order.maker.code.length > 0 && IWallet(order.maker).isOwner(signer);
    }

    /// What is not filled is dropped: no order rests here. The fee comes on top of a purchase, and off a sale.
    function settle(
        Order calldata order,
        bytes calldata signature,
        bytes32 conditionId,
        uint256 making,
        uint256 taking,
        uint256 fee
    ) external onlyKeeper {
        bytes32 hash = hashOrder(order);
        require(!isSettled[hash], "Exchange: settled already");
        require(isSignatureValid(order, signature), "Exchange: invalid signature");
        require(making > 0 && making <= order.makerAmount, "Exchange: too much");
        require(taking * order.makerAmount >= making * order.takerAmount, "Exchange: not the price");
        isSettled[hash] = true;

        OutcomeTokens tokens = OutcomeTokens(Places.OUTCOME_TOKENS);
        if (order.side == 0) {
            Places.PUSD.transferFrom(order.maker, address(this), making + fee);
            createShares(tokens, conditionId, taking);
            tokens.safeTransferFrom(address(this), order.maker, order.tokenId, taking, "");
        } else {
            tokens.safeTransferFrom(order.maker, address(this), order.tokenId, making, "");
            Places.PUSD.mint(address(this), taking);
            Places.PUSD.transfer(order.maker, taking - fee);
        }
        emit OrderFilled(hash, order.maker, order.side, order.tokenId, making, taking, fee);
    }

    function createShares(OutcomeTokens tokens, bytes32 conditionId, uint256 shares) private {
        bool isNegRisk = address(this) == Places.NEG_RISK_EXCHANGE;
        Token collateral = isNegRisk ? Token(Places.NEG_RISK_ADAPTER) : Places.USDCE;
        collateral.mint(address(this), shares);
        collateral.approve(address(tokens), shares);
        uint256[] memory sets = new uint256[](2);
        (sets[0], sets[1]) = (1, 2);
        tokens.splitPosition(collateral, bytes32(0), conditionId, sets, shares);
    }
}
