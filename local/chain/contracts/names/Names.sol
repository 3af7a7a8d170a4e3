// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

/// Keeps names (ENS) with what they stand for: the registry, and the one resolver that it leads to.
contract Names {
    mapping(bytes32 => address) public addr;
    mapping(bytes32 => bytes) public contenthash;
    mapping(bytes32 => string) public name;
    mapping(bytes32 => bool) private isTaken;

    function resolver(bytes32 node) external view returns (address) {
        return isTaken[node] ? address(this) : address(0);
    }

    function set(bytes32 node, address owner, bytes calldata content) external {
        isTaken[node] = true;
        addr[node] = owner;
        contenthash[node] = content;
    }

    /// Anybody may give their address any name.
    function setName(bytes32 node, string calldata claimed) external {
        isTaken[node] = true;
        name[node] = claimed;
    }
}
