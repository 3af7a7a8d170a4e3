// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "./Places.sol";

/// Gives each owner one wallet. The local venue puts its code in place once it has heard of it.
contract SafeFactory is Kept {
    struct Sig {
        uint8 v;
        bytes32 r;
        bytes32 s;
    }

    bytes32 private constant INIT_CODE_HASH = 0x2bce2127ff07fb632d16c8347c4ebf501f4841168bed00d9e6ef715ddb6fcecf;

    mapping(address => address) public ownerOf;

    event ProxyCreation(address proxy, address owner);

    function computeProxyAddress(address owner) public view returns (address) {
        bytes32 salt = keccak256(abi.encode(owner));
        return address(uint160(uint256(keccak256(abi.encodePacked(hex"ff", address(this), salt, INIT_CODE_HASH)))));
    }

    function createProxy(
        address paymentToken,
        uint256 payment,
        address payable paymentReceiver,
        Sig calldata createSig
    ) external {
        bytes32 domain = keccak256(
            abi.encode(
                keccak256("EIP712Domain(string name,uint256 chainId,address verifyingContract)"),
                keccak256("Polymarket Contract Proxy Factory"),
                block.chainid,
                address(this)
            )
        );
        bytes32 wish = keccak256(
            abi.encode(
                keccak256("CreateProxy(address paymentToken,uint256 payment,address paymentReceiver)"),
                paymentToken,
                payment,
                paymentReceiver
            )
        );
        bytes32 hash = keccak256(abi.encodePacked("\x19\x01", domain, wish));
        address owner = ecrecover(hash, createSig.v, createSig.r, createSig.s);
        require(owner != address(0), "SafeFactory: invalid signature");
        register(owner);
    }

    /// For those who have had their wallet for long.
    function adopt(address owner) external onlyKeeper {
        register(owner);
    }

    function register(address owner) private {
        address proxy = computeProxyAddress(owner);
        require(ownerOf[proxy] == address(0), "Create2 call failed");
        ownerOf[proxy] = owner;
        emit ProxyCreation(proxy, owner);
    }
}

/// A wallet with one owner, who signs what it does.
contract Safe is TakesOutcomeTokens {
    bytes32 private constant DOMAIN = keccak256("EIP712Domain(uint256 chainId,address verifyingContract)");
    bytes32 private constant TRANSACTION =
        keccak256(
            "SafeTx(address to,uint256 value,bytes data,uint8 operation,uint256 safeTxGas,uint256 baseGas,uint256 gasPrice,address gasToken,address refundReceiver,uint256 nonce)"
        );
    bytes32 private constant MESSAGE = keccak256("SafeMessage(bytes message)");

    uint256 public nonce;

    event ExecutionSuccess(bytes32 txHash, uint256 payment);

    receive() external payable {}

    function isOwner(address owner) public view returns (bool) {
        return owner != address(0) && SafeFactory(Places.SAFE_FACTORY).ownerOf(address(this)) == owner;
    }

    function getOwners() external view returns (address[] memory owners) {
        owners = new address[](1);
        owners[0] = SafeFactory(Places.SAFE_FACTORY).ownerOf(address(this));
    }

    function getThreshold() external pure returns (uint256) {
        return 1;
    }

    function domainSeparator() public view returns (bytes32) {
        return keccak256(abi.encode(DOMAIN, block.chainid, address(this)));
    }

    function getTransactionHash(
        address to,
        uint256 value,
        bytes calldata data,
        uint8 operation,
        uint256 safeTxGas,
        uint256 baseGas,
        uint256 gasPrice,
        address gasToken,
        address refundReceiver,
        uint256 nonce_
    ) public view returns (bytes32) {
        bytes memory first = abi.encode(TRANSACTION, to, value, keccak256(data), operation, safeTxGas);
        bytes memory second = abi.encode(baseGas, gasPrice, gasToken, refundReceiver, nonce_);
        return seal(keccak256(bytes.concat(first, second)));
    }

    function execTransaction(
        address to,
        uint256 value,
        bytes calldata data,
        uint8 operation,
        uint256 safeTxGas,
        uint256 baseGas,
        uint256 gasPrice,
        address gasToken,
        address payable refundReceiver,
        bytes memory signatures
    ) external payable returns (bool success) {
        require(gasPrice == 0, "Safe: it pays nobody back");
        bytes32 hash = getTransactionHash(
            to,
            value,
            data,
            operation,
            safeTxGas,
            baseGas,
            gasPrice,
            gasToken,
            refundReceiver,
            nonce++
        );
        require(isSignedByOwner(hash, signatures), "GS026");
        (success, ) = operation == 1 ? to.delegatecall(data) : to.call{ value: value }(data);
        require(success, "GS013");
        emit ExecutionSuccess(hash, 0);
    }

    function isValidSignature(bytes32 hash, bytes calldata signature) external view returns (bytes4) {
        bytes32 shown = seal(keccak256(abi.encode(MESSAGE, keccak256(abi.encode(hash)))));
        return isSignedByOwner(shown, signature) ? this.isValidSignature.selector : bytes4(0xffffffff);
    }

    function seal(bytes32 content) private view returns (bytes32) {
        return keccak256(abi.encodePacked("\x19\x01", domainSeparator(), content));
    }

    /// Over the hash itself, or, marked by a higher last byte, over the message that shows it.
    function isSignedByOwner(bytes32 hash, bytes memory signature) private view returns (bool) {
        if (signature.length != 65) return false;
        (bytes32 r, bytes32 s, uint8 v) = (0, 0, uint8(signature[64]));
        assembly {
            r := mload(add(signature, 32))
            s := mload(add(signature, 64))
        }
        if (v > 30) {
            hash = keccak256(abi.encodePacked("\x19Ethereum Signed Message:\n32", hash));
            v -= 4;
        }
        return isOwner(ecrecover(hash, v, r, s));
    }
}

contract MultiSend {
    /// Each is packed: operation, target, value, length of the data, data. A wallet runs this as its own.
    function multiSend(bytes memory transactions) external payable {
        uint256 at = 0;
        while (at < transactions.length) {
            uint8 operation;
            address to;
            uint256 value;
            uint256 length;
            assembly {
                let place := add(add(transactions, 32), at)
                operation := shr(248, mload(place))
                to := shr(96, mload(add(place, 1)))
                value := mload(add(place, 21))
                length := mload(add(place, 53))
            }
            bool success;
            assembly {
                let data := add(add(transactions, 117), at)
                switch operation
                case 0 {
                    success := call(gas(), to, value, data, length, 0, 0)
                }
                case 1 {
                    success := delegatecall(gas(), to, data, length, 0, 0)
                }
            }
            require(success, "MultiSend: a call failed");
            at += 85 + length;
        }
    }
}
