// SPDX-License-Identifier: MIT
pragma solidity ^0.8.28;

/// Runs several calls of an account in one transaction (ERC-7821). An account delegates to it and then calls itself.
contract BatchExecutor {
    struct Call {
        address to;
        uint256 value;
        bytes data;
    }

    /// Checks what an account has signed, and may then act for it.
    address public constant DELEGATION_MANAGER = 0x7710771077107710771077107710771077107710;

    error NotTheAccount();
    error NotTheManager();
    error UnknownMode(bytes32 mode);

    receive() external payable {}

    function execute(bytes32 mode, bytes calldata executionData) external payable {
        // Whoever may call this spends what the account owns.
        if (msg.sender != address(this)) revert NotTheAccount();
        if (!supportsExecutionMode(mode)) revert UnknownMode(mode);
        bool isAtomic = mode[1] == 0x00;
        Call[] memory calls = abi.decode(executionData, (Call[]));
        for (uint256 index = 0; index < calls.length; index++) {
            Call memory call = calls[index];
            run(call.to == address(0) ? address(this) : call.to, call.value, call.data, isAtomic);
        }
    }

    /// One call, or a batch that is undone as a whole (ERC-7579).
    function executeFromExecutor(bytes32 mode, bytes calldata executionCalldata) external payable {
        if (msg.sender != DELEGATION_MANAGER) revert NotTheManager();
        if (mode == bytes32(0)) {
            address target = address(bytes20(executionCalldata[0:20]));
            run(target, uint256(bytes32(executionCalldata[20:52])), executionCalldata[52:], true);
        } else if (mode == bytes32(uint256(1) << 248)) {
            Call[] memory calls = abi.decode(executionCalldata, (Call[]));
            for (uint256 index = 0; index < calls.length; index++) {
                run(calls[index].to, calls[index].value, calls[index].data, true);
            }
        } else {
            revert UnknownMode(mode);
        }
    }

    function run(address to, uint256 value, bytes memory data, bool mustSucceed) private {
        (bool succeeded, bytes memory result) = to.call{value: value}(data);
        if (!succeeded && mustSucceed) {
            assembly {
                revert(add(result, 32), mload(result))
            }
        }
    }

    /// A batch of calls that is undone as a whole, or one that goes on past a failed call.
    function supportsExecutionMode(bytes32 mode) public pure returns (bool) {
        return mode[0] == 0x01 && (mode[1] == 0x00 || mode[1] == 0x01) && uint240(uint256(mode)) == 0;
    }

    /// Contracts ask this instead of checking the signature themselves, because the account has code (ERC-1271).
    function isValidSignature(bytes32 hash, bytes calldata signature) external view returns (bytes4) {
        if (signature.length != 65) return 0xffffffff;
        address signer = ecrecover(hash, uint8(signature[64]), bytes32(signature[0:32]), bytes32(signature[32:64]));
        return signer == address(this) ? this.isValidSignature.selector : bytes4(0xffffffff);
    }

    function onERC721Received(address, address, uint256, bytes calldata) external pure returns (bytes4) {
        return this.onERC721Received.selector;
    }

    function onERC1155Received(address, address, uint256, uint256, bytes calldata) external pure returns (bytes4) {
        return this.onERC1155Received.selector;
    }

    function onERC1155BatchReceived(address, address, uint256[] calldata, uint256[] calldata, bytes calldata)
        external
        pure
        returns (bytes4)
    {
        return this.onERC1155BatchReceived.selector;
    }

    function supportsInterface(bytes4 interfaceId) external pure returns (bool) {
        return interfaceId == 0x01ffc9a7 || interfaceId == 0x150b7a02 || interfaceId == 0x4e2312e0;
    }
}
