// SPDX-License-Identifier: MIT
pragma solidity ^0.8.20;

interface EditionReceiver {
    function onERC1155Received(address operator, address from, uint256 id, uint256 value, bytes calldata data)
        external
        returns (bytes4);

    function onERC1155BatchReceived(
        address operator,
        address from,
        uint256[] calldata ids,
        uint256[] calldata values,
        bytes calldata data
    ) external returns (bytes4);
}

/// A collection of pieces in many copies (ERC-1155) that anybody may mint.
contract Edition {
    string public name;
    mapping(uint256 => string) public uri;
    mapping(address => mapping(uint256 => uint256)) private balances;
    mapping(address => mapping(address => bool)) public isApprovedForAll;

    event TransferSingle(address indexed operator, address indexed from, address indexed to, uint256 id, uint256 value);
    event TransferBatch(
        address indexed operator, address indexed from, address indexed to, uint256[] ids, uint256[] values
    );
    event ApprovalForAll(address indexed owner, address indexed operator, bool approved);
    event URI(string value, uint256 indexed id);

    constructor(string memory name_) {
        name = name_;
    }

    function mint(address to, uint256 id, uint256 value, string calldata uri_) external {
        uri[id] = uri_;
        balances[to][id] += value;
        emit URI(uri_, id);
        emit TransferSingle(msg.sender, address(0), to, id, value);
    }

    function balanceOf(address owner, uint256 id) external view returns (uint256) {
        return balances[owner][id];
    }

    function balanceOfBatch(address[] calldata owners, uint256[] calldata ids)
        external
        view
        returns (uint256[] memory result)
    {
        require(owners.length == ids.length, "Edition: lists differ in length");
        result = new uint256[](ids.length);
        for (uint256 i = 0; i < ids.length; i++) result[i] = balances[owners[i]][ids[i]];
    }

    function setApprovalForAll(address operator, bool approved) external {
        isApprovedForAll[msg.sender][operator] = approved;
        emit ApprovalForAll(msg.sender, operator, approved);
    }

    function safeTransferFrom(address from, address to, uint256 id, uint256 value, bytes calldata data) external {
        move(from, to, id, value);
        emit TransferSingle(msg.sender, from, to, id, value);
        if (to.code.length == 0) return;
        bytes4 answer = EditionReceiver(to).onERC1155Received(msg.sender, from, id, value, data);
        require(answer == EditionReceiver.onERC1155Received.selector, "Edition: refused by the receiver");
    }

    function safeBatchTransferFrom(
        address from,
        address to,
        uint256[] calldata ids,
        uint256[] calldata values,
        bytes calldata data
    ) external {
        require(ids.length == values.length, "Edition: lists differ in length");
        for (uint256 i = 0; i < ids.length; i++) move(from, to, ids[i], values[i]);
        emit TransferBatch(msg.sender, from, to, ids, values);
        if (to.code.length == 0) return;
        bytes4 answer = EditionReceiver(to).onERC1155BatchReceived(msg.sender, from, ids, values, data);
        require(answer == EditionReceiver.onERC1155BatchReceived.selector, "Edition: refused by the receiver");
    }

    /// ERC-165, ERC-1155 and its metadata.
    function supportsInterface(bytes4 id) external pure returns (bool) {
        return id == 0x01ffc9a7 || id == 0xd9b67a26 || id == 0x0e89341c;
    }

    function move(address from, address to, uint256 id, uint256 value) private {
        require(msg.sender == from || isApprovedForAll[from][msg.sender], "Edition: not allowed");
        require(to != address(0), "Edition: no receiver");
        require(balances[from][id] >= value, "Edition: balance too small");
        balances[from][id] -= value;
        balances[to][id] += value;
    }
}
