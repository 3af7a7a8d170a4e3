// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

import "solady/src/accounts/ERC1271.sol";
import "solady/src/utils/ECDSA.sol";
import "solady/src/utils/LibClone.sol";
import "./Places.sol";

/// Deploys the wallets, at addresses that follow from their owners. With a beacon, new ones follow that.
contract DepositWalletFactory is Kept {
    address private constant IMPLEMENTATION = 0x58CA52ebe0DadfdF531Cde7062e76746de4Db1eB;

    address public BEACON;

    function useBeacon(address beacon) external onlyKeeper {
        BEACON = beacon;
    }

    function deploy(address owner) external returns (address) {
        bytes memory args = abi.encode(address(this), owner);
        if (BEACON == address(0)) return LibClone.deployDeterministicERC1967(IMPLEMENTATION, args, keccak256(args));
        return LibClone.deployDeterministicERC1967BeaconProxy(BEACON, args, keccak256(args));
    }

    /// A wallet from before the beacon stays its owner's.
    function walletOf(address owner) external view returns (address wallet) {
        bytes memory args = abi.encode(address(this), owner);
        bytes32 salt = keccak256(args);
        bytes32 code = LibClone.initCodeHashERC1967(IMPLEMENTATION, args);
        wallet = LibClone.predictDeterministicAddress(code, salt, address(this));
        if (BEACON == address(0) || wallet.code.length > 0) return wallet;
        code = LibClone.initCodeHashERC1967BeaconProxy(BEACON, args);
        return LibClone.predictDeterministicAddress(code, salt, address(this));
    }
}

contract DepositWalletBeacon {
    function implementation() external pure returns (address) {
        return 0x58CA52ebe0DadfdF531Cde7062e76746de4Db1eB;
    }
}

/// Does what its owner has signed, whoever sends it. The relayer looks at the deadline: the owner's clock has set it, and
/// the chain's may have been moved ahead.
contract DepositWallet is ERC1271, TakesOutcomeTokens {
    struct Call {
        address target;
        uint256 value;
        bytes data;
    }

    bytes32 private constant CALL = keccak256("Call(address target,uint256 value,bytes data)");
    bytes32 private constant BATCH =
        keccak256(
            "Batch(address wallet,uint256 nonce,uint256 deadline,Call[] calls)Call(address target,uint256 value,bytes data)"
        );

    uint256 public nonce;

    receive() external payable {}

    /// The last word of the code that the factory has given to the wallet.
    function owner() public view returns (address owner_) {
        assembly {
            extcodecopy(address(), 0, sub(extcodesize(address()), 32), 32)
            owner_ := mload(0)
        }
    }

    function execute(uint256 nonce_, uint256 deadline, Call[] calldata calls, bytes calldata signature) external {
        require(nonce_ == nonce++, "DepositWallet: invalid nonce");
        bytes32[] memory hashes = new bytes32[](calls.length);
        for (uint256 i = 0; i < calls.length; i++) {
            hashes[i] = keccak256(abi.encode(CALL, calls[i].target, calls[i].value, keccak256(calls[i].data)));
        }
        bytes32 batch = keccak256(
            abi.encode(BATCH, address(this), nonce_, deadline, keccak256(abi.encodePacked(hashes)))
        );
        require(ECDSA.recover(_hashTypedData(batch), signature) == owner(), "DepositWallet: invalid signature");
        for (uint256 i = 0; i < calls.length; i++) {
            (bool success, bytes memory answer) = calls[i].target.call{ value: calls[i].value }(calls[i].data);
            if (success) continue;
            assembly {
                revert(add(answer, 32), mload(answer))
            }
        }
    }

    function _erc1271Signer() internal view override returns (address) {
        return owner();
    }

    function _domainNameAndVersion() internal pure override returns (string memory, string memory) {
        return ("DepositWallet", "1");
    }
}
